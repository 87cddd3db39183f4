import {
  forwardRef,
  useImperativeHandle,
  useRef,
  useState,
  type CompositionEvent,
  type CSSProperties,
  type FocusEvent,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  type SyntheticEvent,
} from 'react'

import { DASHES_ONLY_PATTERN, SIGNED_INTEGER_PATTERN } from '#base/numberPatterns.ts'
import { clampNumber, toPlainDigits } from '#base/numbers.ts'

import { classNames } from './classNames.ts'
import { IconFont } from './IconFont.tsx'
import { isInputMethodKey } from './inputMethod.ts'

import './textInputs.css'
import { useFieldName } from './useFieldName.ts'
import { useFieldText } from './useFieldText.ts'

export interface ToviInputProps {
  'aria-label'?: string
  /** Makes the field controlled. */
  value?: string | number
  defaultValue?: string | number
  /** When it changes, the field takes its default value again. */
  dependency?: unknown
  /** In either mode the element itself is a text field. */
  type?: 'text' | 'number'
  maxLength?: number
  max?: number
  min?: number
  /** Patterns that the text has to match somewhere. */
  rules?: { rule: RegExp }[]
  isTrimmed?: boolean
  /** A pasted text keeps its line breaks. One sees its first line, and Enter leaves the field as ever. */
  keepsLines?: boolean
  readOnly?: boolean
  disabled?: boolean
  placeholder?: string
  style?: CSSProperties
  className?: string
  warning?: boolean
  clearButtonVisible?: boolean
  before?: ReactNode
  after?: ReactNode
  onChange?: (text: string, event: SyntheticEvent<HTMLInputElement>) => void
  onBlur?: (text: string, event: FocusEvent<HTMLInputElement>) => void
  onFocus?: (event: FocusEvent<HTMLInputElement>) => void
  onClick?: (event: MouseEvent<HTMLInputElement>) => void
  onMouseDown?: (event: MouseEvent<HTMLInputElement>) => void
  onKeyDown?: (event: KeyboardEvent<HTMLInputElement>) => void
  onCompositionStart?: (event: CompositionEvent<HTMLInputElement>) => void
  onCompositionEnd?: (event: CompositionEvent<HTMLInputElement>) => void
  onClearCallback?: () => void
}

export interface ToviInputHandle {
  input: HTMLInputElement | null
  /** The field's text when the control was last drawn. */
  value: string
  focus(): void
  blur(): void
  select(): void
}

const WARNING_MS = 600

/** One warning at a time on the whole page. */
let inputWarningTimer: number | undefined

export const ToviInput = forwardRef<ToviInputHandle, ToviInputProps>(
  function ToviInput(props, handle) {
    const { type, maxLength, max, min } = props
    const input = useRef<HTMLInputElement>(null)
    const isComposing = useRef(false)
    const [{ text, fallback }, setField] = useFieldText(props)
    const name = useFieldName(props['aria-label'])
    const [isFocused, setFocused] = useState(false)
    const [isWarning, setWarning] = useState(false)

    useImperativeHandle(handle, () => ({
      input: input.current,
      value: text,
      focus: () => input.current?.focus(),
      blur: () => input.current?.blur(),
      select: () => input.current?.select(),
    }))

    const warn = () => {
      if (inputWarningTimer !== undefined) return
      setWarning(true)
      inputWarningTimer = window.setTimeout(() => {
        inputWarningTimer = undefined
        setWarning(false)
      }, WARNING_MS)
    }

    const followsRules = (typed: string) =>
      (props.rules ?? []).every(({ rule }) => typed.search(rule) >= 0)

    const accept = (typed: string) => {
      // With a greatest length, what stood there before an emptied field can still come back.
      setField({ text: typed, fallback: typed || (maxLength ? fallback : '') })
      return typed
    }

    const refuse = (typed: string) => {
      // The input method still works on its text.
      const kept = isComposing.current ? typed : fallback
      setField({ text: kept, fallback })
      return kept
    }

    /** Gives what the field shows now. */
    const takeText = (typed: string): string => {
      const isTooLong = Boolean(maxLength) && typed.length > maxLength!
      if (typed && !followsRules(typed)) warn()
      else if (isTooLong && typed.length > fallback.length) warn()
      else if (!isTooLong || typed.length < fallback.length) {
        setWarning(false)
        return accept(typed)
      }
      return refuse(typed)
    }

    /** Gives what is to be reported, if anything is. */
    const takeNumber = (typed: string): string | undefined => {
      if (typed && !followsRules(typed)) {
        warn()
        refuse(typed)
        return undefined
      }
      if (DASHES_ONLY_PATTERN.test(typed)) {
        accept('-')
        return undefined
      }
      const number = parseFloat(typed)
      const isAbove = Boolean(max) && number > max!
      if (isAbove || !SIGNED_INTEGER_PATTERN.test(typed)) warn()
      else setWarning(false)
      const shown = accept(Number.isNaN(number) ? '' : String(isAbove ? max : number))
      return min && Number(shown) < min ? undefined : shown || '0'
    }

    const leave = (event: FocusEvent<HTMLInputElement>) => {
      setFocused(false)
      // Fields of several lines don't go back to the first one by themselves.
      event.currentTarget.scrollTo(0, 0)
      const number = clampNumber(parseFloat(text) || 0, min ?? -Infinity, max ?? Infinity)
      const left = type === 'number' ? String(number) : props.isTrimmed ? text.trim() : text
      if (left !== text) {
        accept(left)
        props.onChange?.(left, event)
      }
      props.onBlur?.(left, event)
    }

    const clear = (event: MouseEvent) => {
      // The field keeps the focus, and whatever lies around it hears nothing.
      event.preventDefault()
      event.stopPropagation()
      accept('')
      input.current?.focus()
      props.onClearCallback?.()
    }

    // The types of the two differ in nothing that is used here.
    const Field = (props.keepsLines ? 'textarea' : 'input') as 'input'
    const classes = classNames(
      'tovi-input',
      props.className,
      isFocused && 'tovi-input-focus',
      props.disabled && 'tovi-input-disabled',
      props.warning && 'tovi-input-warning',
      isWarning && 'tovi-input-warning-animation',
    )
    return (
      <div className={classes} style={props.style}>
        {props.before}
        <Field
          {...name}
          dir="auto"
          ref={input}
          type={props.keepsLines ? undefined : 'text'}
          value={text}
          readOnly={props.readOnly}
          disabled={props.disabled}
          placeholder={props.placeholder}
          onChange={(event) => {
            if (type === 'number') writePlainDigits(event.target)
            const take = type === 'number' ? takeNumber : takeText
            const taken = take(event.target.value)
            if (taken !== undefined) props.onChange?.(taken, event)
          }}
          onBlur={leave}
          onFocus={(event) => {
            setFocused(true)
            props.onFocus?.(event)
          }}
          onClick={props.onClick}
          onMouseDown={props.onMouseDown}
          onKeyDown={(event) => {
            // Not the Enter that ends a composition.
            if (event.key === 'Enter' && !isInputMethodKey(event.nativeEvent)) {
              if (props.keepsLines) event.preventDefault()
              event.currentTarget.blur()
            }
            props.onKeyDown?.(event)
          }}
          onCompositionStart={(event) => {
            isComposing.current = true
            props.onCompositionStart?.(event)
          }}
          onCompositionEnd={(event) => {
            isComposing.current = false
            if (type !== 'number') takeText(event.currentTarget.value)
            props.onCompositionEnd?.(event)
          }}
        />
        {props.clearButtonVisible && text && (
          <span className="tovi-input-clear-button" onMouseDown={clear}>
            <IconFont type="icon-close" />
          </span>
        )}
        {props.after}
      </div>
    )
  },
)

/** In the field itself: when React writes them, the next digit lands at the end. */
function writePlainDigits(field: HTMLInputElement): void {
  const { value, selectionStart } = field
  const plain = toPlainDigits(value)
  if (plain === value) return
  field.value = plain
  field.setSelectionRange(selectionStart, selectionStart)
}
