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

/** Keyboards write letters such as ड़ and ế as one character or as several. People see no difference. */
export const unifyLetters = (value: unknown): unknown =>
  typeof value === 'string' ? value.normalize() : value

/** Where the list has the value, or -1. */
export function findItem(list: readonly unknown[], value: unknown): number {
  if (typeof value !== 'string') return list.indexOf(value)
  const wanted = unifyLetters(value)
  return list.findIndex((item) => unifyLetters(item) === wanted)
}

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

/** True for records written as {…}, from another window too; false for lists and class instances. */
export function isPlainObject(value: unknown): value is Record<string, unknown> {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return false
  const prototype: unknown = Object.getPrototypeOf(value)
  return prototype === null || Object.getPrototypeOf(prototype) === null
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
