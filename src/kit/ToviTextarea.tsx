/*
 * Draws a textarea with a character counter, seen only in focus and with a maxLength, and a hidden
 * ruler that measures how many rows the text takes. Typing updates the field's state before the
 * caller hears of it. The row count goes to onBlur and is open to a parent through the handle,
 * which can then set the height with setRows.
 */
import {
  forwardRef,
  useImperativeHandle,
  useRef,
  useState,
  type ChangeEvent,
  type FocusEvent,
} from 'react'

import './textInputs.css'
import { useFieldName } from './useFieldName.ts'
import { useFieldText } from './useFieldText.ts'

interface ToviTextareaProps {
  /** Makes the field controlled. */
  value?: string
  defaultValue?: string
  /** When it changes, the field takes its default value again. */
  dependency?: unknown
  placeholder?: string
  rows?: number
  cols?: number
  maxLength?: number
  minLength?: number
  autoComplete?: string
  disabled?: boolean
  className?: string
  onChange?: (event: ChangeEvent<HTMLTextAreaElement>) => void
  onFocus?: (event: FocusEvent<HTMLTextAreaElement>) => void
  onBlur?: (event: FocusEvent<HTMLTextAreaElement>, rowCount: number) => void
}

export interface ToviTextareaHandle {
  /** The rows that the text takes, broken lines included. */
  getRowCount(): number
  setRows(rows: number): void
}

export const ToviTextarea = forwardRef<ToviTextareaHandle, ToviTextareaProps>(function ToviTextarea(
  { value, defaultValue, dependency, className, onChange, onFocus, onBlur, ...field },
  handle,
) {
  const area = useRef<HTMLTextAreaElement>(null)
  const ruler = useRef<HTMLDivElement>(null)
  const [{ text }, setField] = useFieldText({ value, defaultValue, dependency })
  const name = useFieldName()
  const [isFocused, setFocused] = useState(false)

  // Before both elements are mounted the answer is 1.
  const getRowCount = () =>
    area.current && ruler.current ? countRows(area.current, ruler.current) : 1

  useImperativeHandle(handle, () => ({
    getRowCount,
    setRows: (rows) => {
      // Set on the element, not in state. React writes the attribute again only when the `rows`
      // prop changes, so other drawings keep this height.
      if (area.current) area.current.rows = rows
    },
  }))

  return (
    <div className={className ? `tovi-textarea ${className}` : 'tovi-textarea'}>
      <textarea
        dir="auto"
        placeholder=""
        rows={1}
        autoComplete="on"
        {...name}
        {...field}
        ref={area}
        value={text}
        onChange={(event) => {
          // The fallback is what ToviInput returns to on refused text; this field refuses none and
          // leaves it empty.
          setField({ text: event.target.value, fallback: '' })
          onChange?.(event)
        }}
        onFocus={(event) => {
          setFocused(true)
          onFocus?.(event)
        }}
        onBlur={(event) => {
          onBlur?.(event, getRowCount())
          setFocused(false)
        }}
      />
      <span
        className="tovi-textarea-textCounter"
        hidden={!isFocused || !field.maxLength}
      >{`${text.length}/${field.maxLength}`}</span>
      <div className="tovi-textarea-rowCounter" ref={ruler} hidden />
    </div>
  )
})

/**
 * Lays the text out in the ruler at the area's own width and line height, then divides the height
 * by the line height. A ruler 60 pixels high with lines of 20 gives 3 rows. The result can be a
 * fraction, as the line height is cut to whole pixels: 62 over 20.5 gives 3.1.
 */
function countRows(area: HTMLTextAreaElement, ruler: HTMLElement): number {
  const { width, lineHeight } = getComputedStyle(area)
  // A hidden element has no height to measure. It is hidden again before the browser can paint,
  // since nothing here waits.
  ruler.hidden = false
  // The least height makes an empty text count as one row.
  Object.assign(ruler.style, { width, lineHeight, minHeight: lineHeight })
  ruler.textContent = area.value
  const height = ruler.offsetHeight
  ruler.hidden = true
  // Never fewer than the typed lines: two line breaks make at least 3, whatever the ruler says.
  return Math.max(height / Math.trunc(parseFloat(lineHeight)), area.value.split('\n').length)
}
