/*
 * Draws a button with a label and a list of options under it. The select passes its chosen value
 * and two callbacks down by context. An option sends its value up when clicked, and the selected
 * one also sends its content up after rendering, which becomes the button's label. The options
 * therefore stay mounted while the list is closed; only a class hides them.
 */
import {
  createContext,
  useContext,
  useId,
  useLayoutEffect,
  useRef,
  useState,
  type CSSProperties,
  type ReactNode,
} from 'react'

import { classNames } from '../classNames.ts'
import { IconFont } from '../IconFont.tsx'
import { useFieldName } from '../useFieldName.ts'
import { useFollowedState } from '../useFollowedState.ts'
import { useOutsideClick } from '../useOutsideClick.ts'
import { useShownInSight } from '../useShownInSight.ts'
import type { ChoiceValue } from './choiceValue.ts'

import './choices.css'
import './select.css'

interface ToviSelectProps<Value> {
  /** Makes the select controlled. */
  value?: Value
  defaultValue?: Value
  onChange?: (value: Value) => void
  open?: boolean
  autoCloseWhenChanged?: boolean
  className?: string
  style?: CSSProperties
  children?: ReactNode
}

interface Select {
  value?: ChoiceValue
  onChange: (value: ChoiceValue) => void
  onChangeSelectorContent: (content: ReactNode) => void
}

const SelectContext = createContext<Select>({
  onChange: () => {},
  onChangeSelectorContent: () => {},
})

/** A list that drops down. The chosen option gives it its label. */
export function ToviSelect<Value extends ChoiceValue>({
  value,
  defaultValue,
  onChange,
  open,
  autoCloseWhenChanged = true,
  className,
  style,
  children,
}: ToviSelectProps<Value>) {
  const root = useRef<HTMLDivElement>(null)
  const options = useRef<HTMLDivElement>(null)
  const [selected, setSelected] = useFollowedState(value, value ?? defaultValue)
  const [isOpen, setOpen] = useFollowedState(Boolean(open))
  const [label, setLabel] = useState<ReactNode>()
  const id = useId()
  // When the field has a name, the button is labelled by that name and by its own text together:
  // ids "f" and "s" give "f s".
  const { 'aria-labelledby': nameId } = useFieldName()
  useOutsideClick(root, isOpen, setOpen)
  // Runs before the browser paints, so the list doesn't visibly jump. It puts the top of the
  // chosen option at half the list's height: offsetTop 300 and clientHeight 200 give scrollTop
  // 200. A negative result is taken as 0 by the browser.
  useLayoutEffect(() => {
    const list = options.current!
    const chosen = list.querySelector<HTMLElement>('.tovi-option.selected')
    if (isOpen && chosen) list.scrollTop = chosen.offsetTop - list.clientHeight / 2
  }, [isOpen])
  useShownInSight(options, isOpen)

  const select: Select = {
    value: selected,
    onChange: (chosen) => {
      // A controlled select leaves its state alone here: the new choice shows only once the parent
      // passes it as value.
      if (value === undefined) setSelected(chosen as Value)
      onChange?.(chosen as Value)
      if (autoCloseWhenChanged) setOpen(false)
    },
    onChangeSelectorContent: (content) => {
      // Empty content keeps the label as it was. The number 0 is let through because it is falsy
      // yet a real label.
      if (content || content === 0) setLabel(content)
    },
  }
  return (
    <div ref={root} className={classNames('tovi-select', className)} style={style}>
      <button
        type="button"
        id={id}
        aria-labelledby={nameId && `${nameId} ${id}`}
        className={classNames('tovi-select-selector', isOpen && 'active')}
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        <span className="tovi-select-label">{label}</span>
        <span className={classNames('tovi-select-arrow', isOpen && 'active')}>
          <IconFont type="icon-up" />
        </span>
      </button>
      <div ref={options} className={classNames('tovi-select-options', isOpen ? 'show' : 'hide')}>
        <SelectContext.Provider value={select}>{children}</SelectContext.Provider>
      </div>
    </div>
  )
}

interface ToviOptionProps {
  value: ChoiceValue
  /** Stands at the far end of an option that shows its value. */
  suffix?: ReactNode
  className?: string
  children?: ReactNode
}

export function ToviOption({ value, suffix, className, children }: ToviOptionProps) {
  const select = useContext(SelectContext)
  const isSelected = select.value === value
  // Has no dependency list, so changed children reach the label after each render. Setting the
  // label renders the select again and, through its new context object, this option too; that ends
  // because React ignores a state set to the same content.
  useLayoutEffect(() => {
    if (isSelected) select.onChangeSelectorContent(children ?? value)
  })
  return (
    <button
      type="button"
      className={classNames('tovi-option', className, isSelected && 'selected')}
      onClick={() => select.onChange(value)}
    >
      {children ?? (
        <span className="tovi-option-content">
          <p>{value}</p>
          {suffix}
        </span>
      )}
    </button>
  )
}
