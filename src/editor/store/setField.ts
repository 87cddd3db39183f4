import type { List } from 'immutable'

import { hasOwn } from '#base/values.ts'

/** The very same record for a key that it lacks, or a value that it has. */
export const setField = <T extends object, K extends keyof T>(record: T, key: K, value: T[K]): T =>
  hasOwn(record, key) && !Object.is(record[key], value) ? { ...record, [key]: value } : record

/** Changes the first item of that id; a list without it stays as it is. */
export function changeById<T extends { readonly id: unknown }>(
  list: List<T>,
  id: unknown,
  change: (item: T) => T,
): List<T> {
  const index = list.findIndex((item) => item.id === id)
  return index < 0 ? list : list.update(index, (item) => change(item!))
}
