import type { MouseEvent } from 'react'

import { IconFont } from './IconFont.tsx'
import { ToviInput, type ToviInputProps } from './ToviInput.tsx'

type Direction = 'up' | 'down'

interface ToviNumberInputProps extends ToviInputProps {
  /** The caller hands the number back as the default value. */
  onStep?: (text: string, event: MouseEvent, direction: Direction) => void
}

/** A field with buttons for the next number up and down. */
export function ToviNumberInput({ onStep, after, ...input }: ToviNumberInputProps) {
  const { max, min, defaultValue, disabled } = input
  const number = Number(defaultValue)
  const stepButton = (direction: Direction) => {
    const isAtEnd = direction === 'up' ? Number(max) <= number : Number(min) >= number
    const isDisabled = isAtEnd || disabled
    const step = (event: MouseEvent) => {
      if (!isDisabled) onStep?.(String(number + (direction === 'up' ? 1 : -1)), event, direction)
    }
    return (
      <span className={isDisabled ? 'disable' : undefined} onClick={step}>
        <IconFont type={`icon-${direction}`} />
      </span>
    )
  }
  return (
    <ToviInput
      type="number"
      {...input}
      after={
        <>
          {after}
          <span className="tovi-number-input">
            {stepButton('up')}
            {stepButton('down')}
          </span>
        </>
      }
    />
  )
}

/** Shows its label in the place of the buttons until the pointer is over it. */
export const ToviLabelledNumberInput = ({
  label,
  className = '',
  ...input
}: ToviNumberInputProps & { label?: string }) => (
  <ToviNumberInput
    {...input}
    className={`tovi-number-input-wrapper ${className}`}
    after={<span className="tovi-number-input-label">{label}</span>}
  />
)
