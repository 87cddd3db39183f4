// Lists and dictionaries at every depth, also those that hold themselves.
import { hasOwn, isPlainObject, setOwn } from './values.ts'

/** Lists and plain records are equal when their contents are; not-a-number is equal to itself. */
export const isDeepEqual = (a: unknown, b: unknown): boolean => areEqual(a, b)

/** Copies lists and plain records at every depth; anything else stays the same value. */
export const deepCopy = <T>(value: T): T => copy(value, new Map()) as T

/** A copy as its JSON text would give it: members without a value are gone. */
export const copyAsJson = <T>(value: T): T => JSON.parse(JSON.stringify(value)) as T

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
