// The texts of widget types in the message catalogue.

import { DEFAULT_LOCALE, readStoredLanguage, getMessage, mergeMessages } from '#base/messages.ts'

import type { WidgetTypeDescriptor } from './widgetTypeDescriptor.ts'
import { getWidgetTypeEntry, isExtensionType } from './widgetTypeRegistry.ts'

/** Texts by locale and key. */
export type WidgetMessages = Record<string, Record<string, string>>

export const getWidgetNameKey = (type: string): string => `${type}.__widgetName`

export const getWidgetMessageKey = (type: string, key: string): string => `${type}.${key}`

/** Puts the type before every key, in the given tables too: hand over each of them only once. */
export function registerWidgetMessages(
  { type, title }: WidgetTypeDescriptor,
  messages: WidgetMessages,
): void {
  for (const [locale, texts] of Object.entries(messages)) {
    messages[locale] = { [getWidgetNameKey(type)]: texts[title] ?? '' }
    for (const [key, text] of Object.entries(texts)) {
      messages[locale][getWidgetMessageKey(type, key)] = text
    }
  }
  mergeMessages(messages)
}

/**
 * Extension widgets bring no messages: their descriptor holds the texts themselves. All languages fall back to the
 * default one, so each browser shows them.
 */
export function registerWidgetLabels({ type, title, properties }: WidgetTypeDescriptor): void {
  const labels = properties.map(({ key, label }) => [getWidgetMessageKey(type, key), label])
  mergeMessages({
    [DEFAULT_LOCALE]: { [getWidgetNameKey(type)]: title, ...Object.fromEntries(labels) },
  })
}

export const translateWidgetText = (
  type: string,
  key: string,
  values?: Record<string, unknown>,
): string | undefined =>
  isExtensionType(type)
    ? key
    : getMessage(readStoredLanguage(), getWidgetMessageKey(type, key), values)

export function getWidgetTypeTitle(type: string): string {
  const entry = getWidgetTypeEntry(type)
  return (entry && translateWidgetText(type, entry.types.title)) ?? ''
}
