import { useState } from 'react'

import { isDeepEqual } from '#base/deepValues.ts'
import { generateId } from '#base/ids.ts'
import { hasOwn } from '#base/values.ts'

type List = readonly unknown[]
type Dictionary = Readonly<Record<string, unknown>>
export type Collection = List | Dictionary

export interface Row {
  id: string
  key: string
  item: unknown
}

/** Each item keeps its row while friends add, change and delete others: so one goes on typing there. */
export function useRows(value: Collection): readonly Row[] {
  const [shown, show] = useState(() => ({ value, rows: followValue([], value) }))
  if (shown.value !== value) show({ value, rows: followValue(shown.rows, value) })
  return shown.rows
}

const followValue = (rows: readonly Row[], value: Collection) =>
  isList(value) ? followList(rows, value) : followDictionary(rows, value)

const isList = (value: Collection): value is List => Array.isArray(value)

/** New items come last. Of equal ones the first has gone: one mostly types into the last. */
function followList(rows: readonly Row[], list: List): Row[] {
  const gone = rows.length - list.length
  const kept = gone > 0 ? rows.toSpliced(findGone(rows, list), gone) : rows
  return list.map((item, index) => ({ id: kept[index]?.id ?? newId(), key: String(index), item }))
}

/** What follows is the same as at the list's end. */
function findGone(rows: readonly Row[], list: List): number {
  const gone = rows.length - list.length
  return rows.findLastIndex(({ item }, at) => !isDeepEqual(item, list[at - gone])) + 1 - gone
}

/** Dictionaries put numbers first, but rows stay where one has added them. */
function followDictionary(rows: readonly Row[], dictionary: Dictionary): Row[] {
  const known = new Set(rows.map(({ key }) => key))
  const added = Object.keys(dictionary).filter((key) => !known.has(key))
  const kept = rows.flatMap(({ id, key: oldKey }) => {
    const key = hasOwn(dictionary, oldKey) ? oldKey : added.shift()
    return key === undefined ? [] : { id, key, item: dictionary[key] }
  })
  return [...kept, ...added.map((key) => ({ id: newId(), key, item: dictionary[key] }))]
}

const newId = () => generateId('ROW')
