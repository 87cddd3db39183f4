import { customAlphabet } from 'nanoid'

const ALPHABET = '0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ-_'

const makeShortId = customAlphabet(ALPHABET, 9)

/** A new id: the prefix, "_" and nine random characters. */
export const generateId = (prefix: string): string => `${prefix}_${makeShortId()}`
