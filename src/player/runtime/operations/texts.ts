// Positions and lengths count code units: most characters are one, an emoji is two.
import { clampNumber, toPlainDigits } from '#base/numbers.ts'
import { findItem, isTruthy, toJsonText, toNumber, toText, valueToText } from '#base/values.ts'

/** A value that reads as no number becomes a text. Any type but "number" and "string" asks for true or false. */
export function convertValueType(value: unknown, type: string): number | string | boolean {
  if (type === 'number') {
    const number = toNumber(typeof value === 'string' ? toPlainDigits(value) : value)
    return Number.isNaN(number) && value !== 'NaN' && !Number.isNaN(value) ? toText(value) : number
  }
  if (type !== 'string') return isTruthy(value)
  const isObject = typeof value === 'object' && value !== null && !Array.isArray(value)
  return isObject ? toJsonText(value) : toText(value)
}

export const concatStrings = (...values: unknown[]): string => values.map(valueToText).join('')

/** Nothing counts as the text "undefined". */
export const getStringLength = (value: unknown): number => toText(value).length

/** In a list it looks for an item, and there finds what is not-a-number, too. */
export const checkStringContain = (text: unknown, part: unknown): boolean =>
  Array.isArray(text)
    ? text.includes(part) || findItem(text, part) >= 0
    : valueToText(text).normalize().includes(toText(part).normalize())

/** Both positions, from 1, are included. From a later to an earlier one the text comes reversed. */
export function extractString(text: unknown, from: unknown, to: unknown = from): string {
  const units = valueToText(text)
  const first = Math.floor(toNumber(from))
  const last = Math.floor(toNumber(to))
  const start = clampNumber(Math.min(first, last), 1, Infinity)
  const end = clampNumber(Math.max(first, last), 0, units.length)
  const extracted = units.slice(start - 1, end)
  return first > last ? extracted.split('').reverse().join('') : extracted
}

/** Pieces that read as numbers become numbers: "007" gives 7. */
export function splitString(text: unknown, separator?: unknown): (string | number)[] {
  const whole = valueToText(text)
  const pieces = separator === undefined ? [whole] : whole.split(toText(separator))
  return pieces.map((piece) => {
    const isText = piece === '' || /\s/.test(piece) || Number.isNaN(Number(piece))
    return isText ? piece : Number(piece)
  })
}
