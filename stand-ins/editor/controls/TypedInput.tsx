import { useReducer, useState } from 'react'

import { ToviInput, type ToviInputProps } from '#kit/ToviInput.tsx'
import { ToviTextarea } from '#kit/ToviTextarea.tsx'

interface InputProps extends Omit<ToviInputProps, 'value' | 'dependency'> {
  defaultValue: string
}

/**
 * What one types stays until one leaves the field, whatever friends put into its place. Then the field shows what the
 * work has, also where that has refused the text.
 */
export function TypedInput({ defaultValue, onChange, onBlur, ...more }: InputProps) {
  const { shown, keep, release } = useKept(defaultValue)
  return (
    <ToviInput
      {...more}
      {...shown}
      onChange={(text, event) => {
        keep()
        onChange?.(text, event)
      }}
      onBlur={(text, event) => {
        release()
        onBlur?.(text, event)
      }}
    />
  )
}

interface TextareaProps {
  rows: number
  defaultValue: string
  onChange: (text: string) => void
}

export function TypedTextarea({ rows, defaultValue, onChange }: TextareaProps) {
  const { shown, keep, release } = useKept(defaultValue)
  return (
    <ToviTextarea
      rows={rows}
      {...shown}
      onChange={({ target }) => {
        keep()
        onChange(target.value)
      }}
      onBlur={release}
    />
  )
}

/** While it is kept, the field goes on from what was there when one began to type. */
function useKept(text: string) {
  const [first, setFirst] = useState<string>()
  const [turns, endTurn] = useReducer((count: number) => count + 1, 0)
  return {
    shown: { defaultValue: first ?? text, dependency: turns },
    keep: () => setFirst(first ?? text),
    release: () => {
      setFirst(undefined)
      endTurn()
    },
  }
}
