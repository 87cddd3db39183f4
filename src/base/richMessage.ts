import { createElement, type ReactNode } from 'react'

import { DEFAULT_LOCALE, fillPlaceholders, getMessage, type MessageValues } from './messages.ts'

/** A text whose tags p, span and b become elements. Values are never read as tags. */
export const formatRichMessage = (key: string, values: MessageValues = {}): ReactNode[] =>
  toElements(getMessage(DEFAULT_LOCALE, key) ?? key, values)

function toElements(text: string, values: MessageValues): ReactNode[] {
  // Splits into: text, tag, what the tag holds, text, tag, ...
  const parts = text.split(/<(p|span|b)>(.*?)<\/\1>/s)
  return parts.map((part, index) => {
    if (index % 3 === 0) return fillPlaceholders(part, values)
    if (index % 3 === 2) return null
    return createElement(part, { key: index }, ...toElements(parts[index + 1] ?? '', values))
  })
}
