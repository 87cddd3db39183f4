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
  const leave = (typed: string) => {
    const number = clampNumber(parseFloat(typed), min, max)
    if (!Number.isNaN(number) && number !== value) change(number)
  }
  return (
    <TypedInput
      type="number"
      defaultValue={toText(value)}
      onBlur={(_, { target }) => leave(target.value)}
    />
  )
}
