// Records that hold one kind of value under any key. Old works and other editors may lack a whole record.
import { setOwn } from './values.ts'

type Values<T> = Readonly<Record<string, T>>

export function mapValues<T, Result>(
  record: Values<T> | undefined,
  change: (value: T, key: string) => Result,
): Record<string, Result> {
  const given = record ?? {}
  const result: Record<string, Result> = {}
  // Screens have thousands of blocks: a list of pairs takes twice as long.
  for (const key of Object.keys(given)) setOwn(result, key, change(given[key]!, key))
  return result
}

export const filterValues = <T>(
  record: Values<T> | undefined,
  isKept: (value: T, key: string) => boolean,
): Record<string, T> =>
  Object.fromEntries(Object.entries(record ?? {}).filter(([key, value]) => isKept(value, key)))

export function omit<T>(record: Values<T> | undefined, keys: readonly string[]): Record<string, T> {
  const left = new Set(keys)
  return filterValues(record, (_, key) => !left.has(key))
}
