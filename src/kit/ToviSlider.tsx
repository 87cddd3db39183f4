/*
 * Draws a range input with an optional number field on either side, all fed from one number in
 * state. A change in any of them goes through `change`, which stores the number and then tells the
 * caller.
 */
import { useState, type ReactNode } from 'react'

import { ToviInput } from './ToviInput.tsx'

import './textInputs.css'
import { useFieldName } from './useFieldName.ts'

interface ToviSliderProps {
  'aria-label'?: string
  step?: number
  min?: number
  max?: number
  value?: number
  onChange?: (value: number) => void
  className?: string
  isShowLeftInput?: boolean
  isShowRightInput?: boolean
  /** Stands after each number field. */
  inputAfter?: ReactNode
}

export function ToviSlider({
  'aria-label': ownName,
  step = 1,
  min = 1,
  max = 100,
  value,
  onChange,
  className,
  isShowLeftInput,
  isShowRightInput,
  inputAfter,
}: ToviSliderProps) {
  const name = useFieldName(ownName)
  const [current, setCurrent] = useState(value || min)
  const [given, setGiven] = useState(value)
  // Remembers the last `value` from outside, so only a new one replaces the number: given 30 and
  // dragged to 40, it stays at 40 while the caller keeps passing 30. Setting state while drawing
  // makes React draw again before the old number is seen.
  if (given !== value) {
    setGiven(value)
    if (value !== undefined) setCurrent(value)
  }
  const change = (number: number) => {
    setCurrent(number)
    onChange?.(number)
  }
  // ToviInput holds back numbers below a minimum while one types: with min 10, a typed 5 changes
  // nothing yet, and leaving the field reports 10.
  const numberField = (side: 'left' | 'right') => (
    <ToviInput
      type="number"
      className={`tovi-slider-input tovi-slider-${side}-input`}
      min={min}
      max={max}
      defaultValue={current}
      after={inputAfter}
      onChange={(text) => change(Number(text))}
    />
  )
  return (
    <div className={className ? `tovi-slider ${className}` : 'tovi-slider'}>
      {isShowLeftInput && numberField('left')}
      <input
        {...name}
        type="range"
        step={step}
        min={min}
        max={max}
        value={current}
        onChange={(event) => change(Number(event.target.value))}
      />
      {isShowRightInput && numberField('right')}
    </div>
  )
}
