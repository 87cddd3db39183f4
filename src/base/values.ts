// The values of a program: how each of them reads as text, number, truth value and JSON.
// Never use String(), Number() or a template text on them: a dictionary with the key
// "toString" or "valueOf" makes these throw.

export function toText(value: unknown): string {
  return Array.isArray(value) ? listToText(value, []) : simpleText(value)
}

export function toNumber(value: unknown): number {
  if (typeof value === 'string') return Number(value)
  if (Array.isArray(value)) return Number(toText(value))
  if (typeof value === 'object' && value !== null) return NaN
  return typeof value === 'symbol' ? NaN : Number(value)
}

export const isNumberOrText = (value: unknown): value is number | string =>
  typeof value === 'number' || typeof value === 'string'

export const isTruthy = (value: unknown): boolean => Boolean(value)

/** A container inside itself is written as the bare text {...} or [...]. */
export const toJsonText = (value: unknown): string => writeJson(value) ?? 'null'

/** What a widget shows for a value: a dictionary as JSON, nothing and null as the empty text. */
export function valueToText(value: unknown): string {
  if (value === undefined || value === null) return ''
  return isPlainObject(value) ? toJsonText(value) : toText(value)
}

/** The text of a value in the console: lists and dictionaries as JSON, one member a line. */
export const formatPrintValue = (value: unknown): string =>
  Array.isArray(value) || isPlainObject(value) ? (writeJson(value, '  ') ?? '') : toText(value)

/** To the nearest whole number, halves up: 2.5 gives 3, -2.5 gives -2, and -0.5 a plain 0. */
export const roundHalfUp = (value: number): number => Math.round(value) + 0

/** To the next whole number up, leaving out the noise of a calculation: 35.00000000000001 gives 35. */
export const roundUp = (value: number): number => Math.ceil(value - 1e-6) + 0

export const roundToTwoDecimals = (value: number): number => Math.round(value * 100) / 100

/** With the bounds the wrong way round it gives the upper one. */
export const clampNumber = (value: number, min: number, max: number): number =>
  Math.min(max, Math.max(value, min))

/** Lists and plain records are equal when their contents are; not-a-number is equal to itself. */
export const isDeepEqual = (a: unknown, b: unknown): boolean => areEqual(a, b)

/** Cuts a text to a width in which Chinese characters count 2 and Latin ones 1. */
export function truncateByDisplayWidth(text: string, maxWidth: number): string {
  let width = 0
  let length = 0
  for (; length < text.length; length++) {
    width += text.charCodeAt(length) > 256 ? 2 : 1
    if (width > maxWidth) break
  }
  return text.slice(0, length)
}

/** Programs name keys of their own: "constructor" must not find what every record inherits. */
export const hasOwn = (record: object, key: PropertyKey): boolean =>
  Object.prototype.hasOwnProperty.call(record, key)

/** Sets a member under any key: an assignment would lose "__proto__". */
export function setOwn(record: Record<string, unknown>, key: string, value: unknown): void {
  if (key !== '__proto__') record[key] = value
  else {
    Object.defineProperty(record, key, {
      configurable: true,
      enumerable: true,
      writable: true,
      value,
    })
  }
}

/** Copies lists and plain records at every depth; anything else stays the same value. */
export const deepCopy = <T>(value: T): T => copy(value, new Map()) as T

/** True for records written as {…}, from another window too; false for lists and class instances. */
export function isPlainObject(value: unknown): value is Record<string, unknown> {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return false
  const prototype: unknown = Object.getPrototypeOf(value)
  return prototype === null || Object.getPrototypeOf(prototype) === null
}

interface Pair {
  a: unknown
  b: unknown
  holder?: Pair
}

function areEqual(a: unknown, b: unknown, holder?: Pair): boolean {
  if (a === b || (Number.isNaN(a) && Number.isNaN(b))) return true
  // Containers inside themselves: whatever differs shows on the way here.
  for (let pair = holder; pair; pair = pair.holder) if (pair.a === a && pair.b === b) return true
  const pair = { a, b, holder }
  if (Array.isArray(a) && Array.isArray(b)) {
    return a.length === b.length && a.every((item, index) => areEqual(item, b[index], pair))
  }
  if (!isPlainObject(a) || !isPlainObject(b)) return false
  const keys = Object.keys(a)
  return (
    keys.length === Object.keys(b).length &&
    keys.every((key) => hasOwn(b, key) && areEqual(a[key], b[key], pair))
  )
}

function simpleText(value: unknown): string {
  return typeof value === 'object' && value !== null ? '[object Object]' : String(value)
}

function listToText(list: readonly unknown[], holders: readonly unknown[]): string {
  if (holders.includes(list)) return ''
  const path = [...holders, list]
  return Array.from(list, (item) => {
    if (item === undefined || item === null) return ''
    return Array.isArray(item) ? listToText(item, path) : simpleText(item)
  }).join(',')
}

function writeJson(value: unknown, indent = ''): string | undefined {
  try {
    return JSON.stringify(value, null, indent)
  } catch {
    // The browser's writer refuses containers that hold themselves.
    return writeJsonWithCycles(value, indent, [])
  }
}

function writeJsonWithCycles(
  value: unknown,
  indent: string,
  holders: readonly unknown[],
): string | undefined {
  if (typeof value === 'bigint') return String(value)
  if (typeof value !== 'object' || value === null) return JSON.stringify(value)
  if (holders.includes(value)) {
    return Array.isArray(holders[holders.length - 1]) ? '[...]' : '{...}'
  }
  const write = (member: unknown) => writeJsonWithCycles(member, indent, [...holders, value])
  const [open, close, members] = Array.isArray(value)
    ? ['[', ']', Array.from(value, (item) => write(item) ?? 'null')]
    : ['{', '}', writeMembers(value, indent ? ': ' : ':', write)]
  if (!indent || !members.length) return open + members.join(',') + close
  const line = '\n' + indent.repeat(holders.length)
  return open + line + indent + members.join(',' + line + indent) + line + close
}

function writeMembers(
  record: object,
  colon: string,
  write: (member: unknown) => string | undefined,
): string[] {
  return Object.entries(record).flatMap(([key, member]) => {
    const text = write(member)
    return text === undefined ? [] : [JSON.stringify(key) + colon + text]
  })
}

function copy(value: unknown, copiesOfHolders: Map<unknown, unknown>): unknown {
  const isList = Array.isArray(value)
  if (!isList && !isPlainObject(value)) return value
  const known = copiesOfHolders.get(value)
  if (known) return known
  const result = (isList ? new Array(value.length) : {}) as Record<string, unknown>
  copiesOfHolders.set(value, result)
  for (const [key, member] of Object.entries(value)) {
    setOwn(result, key, copy(member, copiesOfHolders))
  }
  copiesOfHolders.delete(value)
  return result
}
