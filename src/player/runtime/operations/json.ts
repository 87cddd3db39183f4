// What programs read the replies of services with.
import { hasOwn, toText } from '#base/values.ts'

export function jsonParseToObject(text: unknown): unknown {
  try {
    return JSON.parse(toText(text))
  } catch (failure) {
    console.error('jsonParseToObject error', failure, text)
    return {}
  }
}

/** Gives the empty text for 0 and false, too: stored apps count on it. */
export function objectGetValue(object: unknown, key: unknown): unknown {
  if (typeof object !== 'object' || object === null) return ''
  const name = toText(key)
  return (hasOwn(object, name) && (object as Record<string, unknown>)[name]) || ''
}
