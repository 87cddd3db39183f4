// Dictionaries are shared: all who hold one see its changes. The id is that of the dictionary's variable,
// for whoever watches it. Only a dictionary's own keys count, not those that every record inherits.
import type { RuntimeMessageId } from '#base/messages.ts'
import { hasOwn, isPlainObject, setOwn, toText } from '#base/values.ts'
import { WidgetValidator } from '#player/core/widgetValidator.ts'

import { checkText } from '../argumentChecks.ts'
import { showData } from '../watchedData.ts'

type Dictionary = Record<string, unknown>

/** Of a repeated key the last value counts. */
export function createTempObject(pairs: readonly (readonly [unknown, unknown])[]): Dictionary {
  const dictionary: Dictionary = {}
  for (const [key, value] of pairs) {
    if (!checkKey(key)) continue
    const name = toText(key)
    WidgetValidator.condition(!hasOwn(dictionary, name), { messageId: 'objectRepeatKey' })
    setOwn(dictionary, name, value)
  }
  return dictionary
}

export function setObjectItem(
  objectId: string,
  dictionary: unknown,
  key: unknown,
  value: unknown,
): void {
  if (!checkObject(dictionary) || !checkKey(key)) return
  setOwn(dictionary, toText(key), value)
  showData('object', objectId, dictionary)
}

export function deleteObjectItem(objectId: string, dictionary: unknown, key: unknown): void {
  if (!checkObject(dictionary) || !checkKey(key) || !checkHasKey(dictionary, key)) return
  delete dictionary[toText(key)]
  showData('object', objectId, dictionary)
}

/** Silent, unlike the others, when it is given no dictionary. */
export function getObjectItem(dictionary: unknown, key: unknown): unknown {
  if (!isPlainObject(dictionary) || !checkKey(key) || !checkHasKey(dictionary, key))
    return undefined
  return dictionary[toText(key)]
}

export function clearObject(objectId: string, dictionary: unknown): void {
  if (!checkObject(dictionary)) return
  for (const key of Object.keys(dictionary)) delete dictionary[key]
  showData('object', objectId, {})
}

export const getObjectLength = (dictionary: unknown): number =>
  checkObject(dictionary) ? Object.keys(dictionary).length : 0

export const checkKeyInObject = (dictionary: unknown, key: unknown): boolean =>
  checkObject(dictionary) && checkKey(key) && hasOwn(dictionary, toText(key))

const checkObject = (value: unknown): value is Dictionary =>
  check(value !== undefined, 'objectNotExist') && check(isPlainObject(value), 'objectTypeError')

const checkKey = (key: unknown): boolean => checkText(key, { messageId: 'objectKeyTypeError' })

const checkHasKey = (dictionary: Dictionary, key: unknown): boolean =>
  check(hasOwn(dictionary, toText(key)), 'objectKeyNotExist')

const check = (isMet: boolean, messageId: RuntimeMessageId) =>
  WidgetValidator.condition(isMet, { type: 'error', messageId })
