// All texts that people read, by locale and key.
import { playerInterfaceMessages, runtimeMessages } from './messages/playerMessages.ts'
import { readStoredText } from './storage.ts'
import { toText } from './values.ts'

export const DEFAULT_LOCALE = 'zh-CN'

type MessageTable = Record<string, string>
export type RuntimeMessageId = keyof typeof runtimeMessages
export type MessageValues = Readonly<Record<string, unknown>>

/** Widget packages and the editor add their texts to these tables with mergeMessages. */
export const messagesByLocale: Record<string, MessageTable> = withoutPrototype({
  [DEFAULT_LOCALE]: withoutPrototype<string>(playerInterfaceMessages),
})

mergeMessages({
  [DEFAULT_LOCALE]: Object.fromEntries(
    Object.entries(runtimeMessages).map(([id, text]) => ['player/' + id, text]),
  ),
})

/** Placeholders "{name}" stay as they are when there is no map of values. */
export function getMessage(
  locale: string,
  key: string,
  values?: MessageValues,
): string | undefined {
  const text = messagesByLocale[locale]?.[key] || messagesByLocale[DEFAULT_LOCALE]?.[key]
  return text && values ? fillPlaceholders(text, values) : text
}

/** A name without a value becomes the empty text. */
export const fillPlaceholders = (text: string, values: MessageValues): string =>
  text.replace(/\{([^}]*)\}/g, (_, name: string) => toText(values[name] ?? ''))

/** The runtime log carries references in the place of texts: its reader turns them into texts. */
export const toPlayerMessageKey = (messageId: RuntimeMessageId): string =>
  `%{TOVI_player/${messageId}}`

/** The text that a reference stands for; any other text stays as it is. */
export function translateMessageKey(
  locale: string,
  text: string,
  values?: MessageValues,
): string | undefined {
  const key = /^%\{TOVI_([\w/]+)\}$/.exec(text)?.[1]
  return key ? getMessage(locale, key, values) : text
}

/** A text with its values; the key itself when there is no text. */
export function formatIntlMessage(key: string, values?: MessageValues): string {
  const text = getMessage(DEFAULT_LOCALE, key, values)
  if (text === undefined) console.error('message is not found', key)
  return text ?? key
}

/** Adds texts or replaces them; tables of locales that the catalogue lacks are left out. */
export function mergeMessages(tables: Readonly<Record<string, Readonly<MessageTable>>>): void {
  for (const [locale, table] of Object.entries(tables)) {
    // In place: whoever holds the table sees the new texts.
    if (messagesByLocale[locale]) Object.assign(messagesByLocale[locale], table)
  }
}

/** The language that the user chose, else the browser's. */
export const readStoredLanguage = (): string =>
  readStoredText('LANGUAGE') || (typeof navigator === 'undefined' ? '' : navigator.language)

/** So that a key like "constructor" finds nothing. */
function withoutPrototype<T>(record: Record<string, T>): Record<string, T> {
  return Object.assign(Object.create(null) as Record<string, T>, record)
}
