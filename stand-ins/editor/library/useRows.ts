import { startTransition, useEffect, useState } from 'react'

import { isDeepEqual } from '#base/deepValues.ts'
import { generateId } from '#base/ids.ts'

type List = readonly unknown[]
type Dictionary = Readonly<Record<string, unknown>>
export type Collection = List | Dictionary

export interface Row {
  id: string
  key: string
  item: unknown
}

interface Shown {
  value: Collection
  rows: readonly Row[]
  /** How often friends have added or deleted items: other rows may lie under the mouse since. */
  moves: number
}

/**
 * Each item keeps its row while friends add, change and delete others: so one goes on typing there. Also gives a
 * function that takes the rows of a value that is about to come.
 */
export function useRows(value: Collection): Shown & { showRows: (rows: readonly Row[]) => void } {
  const [shown, show] = useState<Shown>(() => ({ value, rows: followValue([], value), moves: 0 }))
  if (shown.value !== value) {
    const rows = followValue(shown.rows, value)
    const isMoved = rows.length !== shown.rows.length
    show({ value, rows, moves: shown.moves + Number(isMoved) })
  }
  return { ...shown, showRows: (rows) => show({ ...shown, value, rows }) }
}

const followValue = (rows: readonly Row[], value: Collection) =>
  isList(value) ? followList(rows, value) : followDictionary(rows, value)

const isList = (value: Collection): value is List => Array.isArray(value)

/** New items come last. Of equal items the first counts as gone, since one mostly types into the last. */
function followList(rows: readonly Row[], list: List): Row[] {
  const gone = Math.max(0, rows.length - list.length)
  const start = findGone(rows, list, gone)
  const kept = rows.filter((_, place) => place < start || place >= start + gone)
  return list.map((item, index) => ({
    id: kept[index]?.id ?? newRowId(),
    key: String(index),
    item,
  }))
}

/** Where the missing rows begin: the rows after them equal the list's end. */
function findGone(rows: readonly Row[], list: List, gone: number): number {
  let end = rows.length
  while (end > gone && isDeepEqual(rows[end - 1]!.item, list[end - 1 - gone])) end--
  return end - gone
}

/** Dictionaries put numbers first, but rows stay where one has added them. */
function followDictionary(rows: readonly Row[], dictionary: Dictionary): Row[] {
  const places = new Map(rows.map(({ id }, place) => [id, place]))
  const placeOf = ({ id }: Row) => places.get(id) ?? rows.length
  return followKeys(rows, Object.keys(dictionary))
    .map((row) => ({ ...row, item: dictionary[row.key] }))
    .sort((one, other) => placeOf(one) - placeOf(other))
}

/** For things that are called by a key: the ids of their rows. */
export function useRowIds(keys: readonly string[]): readonly string[] {
  const [rows, show] = useState(() => followKeys([], keys))
  const isShown = rows.length === keys.length && rows.every(({ key }, at) => key === keys[at])
  if (!isShown) show(followKeys(rows, keys))
  return rows.map(({ id }) => id)
}

/** A new key takes the row of one that has gone: somebody has renamed it. */
function followKeys(rows: readonly Omit<Row, 'item'>[], keys: readonly string[]) {
  const left = [...rows]
  const ids = keys.map((key) => {
    const index = left.findIndex((row) => row.key === key)
    return index < 0 ? undefined : left.splice(index, 1)[0]!.id
  })
  return keys.map((key, at) => ({ key, id: ids[at] ?? left.shift()?.id ?? newRowId() }))
}

export const newRowId = () => generateId('ROW')

const ROWS_IN_VIEW = 20

/** What a long list draws: at first what a large screen shows of it, and the rest while one looks at that. */
export function useDrawnRows<Row>(rows: readonly Row[]): readonly Row[] {
  const [areAllDrawn, drawAll] = useState(false)
  useEffect(() => startTransition(() => drawAll(true)), [])
  return areAllDrawn ? rows : rows.slice(0, ROWS_IN_VIEW)
}
