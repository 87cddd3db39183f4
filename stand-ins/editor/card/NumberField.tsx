import { useReducer } from 'react'

import { clampNumber } from '#base/numbers.ts'
import { toText } from '#base/values.ts'

import { TypedInput } from '../controls/TypedInput.tsx'

interface Props {
  value: unknown
  min?: number | undefined
  max?: number | undefined
  change: (value: number) => void
}

/** Takes what is typed when one leaves it. An empty field keeps its old value. */
export function NumberField({ value, min = -Infinity, max = Infinity, change }: Props) {
  // A refused value may stand in the field although nothing has changed.
  const [turns, showValue] = useReducer((count: number) => count + 1, 0)
  const leave = (typed: string) => {
    const number = clampNumber(parseFloat(typed), min, max)
    if (!Number.isNaN(number) && number !== value) change(number)
    showValue()
  }
  return (
    <TypedInput
      type="number"
      defaultValue={toText(value)}
      dependency={`${toText(value)} ${turns}`}
      onBlur={(_, { target }) => leave(target.value)}
    />
  )
}
