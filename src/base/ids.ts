import { customAlphabet } from 'nanoid'

const ALPHABET = '0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ-_'

const makeShortId = customAlphabet(ALPHABET, 9)

/** A new id: the prefix, "_" and nine random characters. */
export const generateId = (prefix: string): string => `${prefix}_${makeShortId()}`

const makeHexDigit = customAlphabet('0123456789abcdef', 1)
const makeVariantDigit = customAlphabet('89ab', 1)

/** A random one, version 4. The browser's own generator is missing on plain http pages. */
export const generateUuid = (): string =>
  'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'.replace(/[xy]/g, (place) =>
    place === 'x' ? makeHexDigit() : makeVariantDigit(),
  )
