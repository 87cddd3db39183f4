/*
 * Draws a row of buttons that share one chosen value through a context. The group holds the value;
 * each item compares its own with it and sends clicks back to the group's change, which stores the
 * value and then tells onChange.
 */
import { createContext, useContext, useState, type CSSProperties, type ReactNode } from 'react'

import { classNames } from '../classNames.ts'
import type { ChoiceValue } from './choiceValue.ts'

import './radioGroup.css'

interface ToviRadioGroupProps<Value> {
  /** Makes the group controlled. */
  value?: Value
  defaultValue?: Value
  onChange?: (value: Value) => void
  className?: string
  style?: CSSProperties
  children?: ReactNode
}

interface RadioGroup {
  value?: ChoiceValue
  onChange: (value?: ChoiceValue) => void
}

/**
 * The empty onChange lets an item stand outside a group: clicks then have no effect.
 */
const RadioGroupContext = createContext<RadioGroup>({ onChange: () => {} })

/** A row of buttons, one of them chosen. */
export function ToviRadioGroup<Value extends ChoiceValue>({
  value,
  defaultValue,
  onChange,
  className,
  style,
  children,
}: ToviRadioGroupProps<Value>) {
  // Kept up to date even while the group is controlled, but value hides it. With value 'a' and a
  // click on 'b', 'a' stays selected until the parent passes 'b'.
  const [ownValue, setOwnValue] = useState(defaultValue)
  const change = (chosen?: ChoiceValue) => {
    // An item without a value changes nothing and reports nothing.
    if (chosen === undefined) return
    setOwnValue(chosen as Value)
    onChange?.(chosen as Value)
  }
  return (
    <div className={classNames('tovi-radio', className)} style={style}>
      <RadioGroupContext.Provider value={{ value: value ?? ownValue, onChange: change }}>
        {children}
      </RadioGroupContext.Provider>
    </div>
  )
}

interface ToviRadioItemProps {
  value?: ChoiceValue
  disabled?: boolean
  className?: string
  children?: ReactNode
}

export function ToviRadioItem({ value, disabled, className, children }: ToviRadioItemProps) {
  const group = useContext(RadioGroupContext)
  const isSelected = group.value === value
  return (
    <button
      type="button"
      className={classNames('tovi-radio-item', className, isSelected && 'selected')}
      aria-pressed={isSelected}
      disabled={disabled}
      onClick={() => group.onChange(value)}
    >
      {children ?? value}
    </button>
  )
}
