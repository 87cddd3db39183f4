import { useState } from 'react'

import { cutText } from '#base/cutText.ts'

interface FieldTextSource {
  /** Makes the field controlled. */
  value?: string | number
  defaultValue?: string | number
  /** When it changes, the field takes its default value again. */
  dependency?: unknown
  maxLength?: number
}

interface FieldText {
  text: string
  /** What comes back in the place of a text that is refused. */
  fallback: string
}

/** The text follows the properties when they change. In between it is what the user types. */
export function useFieldText({ value, defaultValue, dependency, maxLength }: FieldTextSource) {
  const given = cutText(String(value ?? defaultValue ?? ''), maxLength ?? Infinity)
  const reason = value === undefined ? dependency : undefined
  const [seen, setSeen] = useState({ given, reason })
  const [field, setField] = useState<FieldText>({ text: given, fallback: given })
  if (seen.given !== given || seen.reason !== reason) {
    setSeen({ given, reason })
    if (field.text !== given) setField({ text: given, fallback: given })
  }
  return [field, setField] as const
}
