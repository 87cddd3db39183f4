// Reads and changes the document that all who edit the work share.
import { type Doc, insertOp, type JSONOp, type Path, removeOp, replaceOp } from 'ot-json1'

import { deepCopy, isDeepEqual } from '#base/deepValues.ts'

import { composeAll } from '../changes.ts'
import { type ComponentAtPath, lookUp } from '../operations.ts'
import { coEditSession } from '../session.ts'

/** Shows in the editor what others have changed. By then the document has all of it, and gives it whole. */
export interface ServerOp {
  pick?: (component: ComponentAtPath) => void
  drop?: (component: ComponentAtPath) => void
}

/** Leave the value as it is: it is the document's own. */
export const readShared = <Value>(path: Path): Value | undefined =>
  lookUp(coEditSession.getDoc(), path) as Value | undefined

/** For the editor, which changes its records in place. */
export const copyShared = <Value>(path: Path): Value | undefined => deepCopy(readShared(path))

/** What stood there before somebody removed it. */
export const readRemoved = <Value>(path: Path): Value | undefined =>
  lookUp(coEditSession.getPreviousDoc(), path) as Value | undefined

/** Each operation is for the document that those before it leave. */
export const send = (...operations: JSONOp[]): void =>
  coEditSession.applyClient(composeAll(operations))

/**
 * Without a value the key goes. Nothing changes below what somebody else has removed, nor where the value is
 * the same: what an editor only repeats must not win against what others do.
 */
export function setOp(path: Path, value: unknown): JSONOp {
  const present = readShared(path)
  if (isDeepEqual(present, value)) return null
  if (readShared(path.slice(0, -1)) === undefined) {
    return path.length === 2 && value !== undefined ? insertIntoNew(path, value, {}) : null
  }
  const isThere = present !== undefined
  if (value === undefined) return isThere ? removeOp(path) : null
  return isThere ? replaceOp(path, true, value as Doc) : insertOp(path, value as Doc)
}

/** At the end when the list is shorter. */
export function insertItemOp(list: Path, item: unknown, index = Infinity): JSONOp {
  const items = readShared<unknown[]>(list)
  return items
    ? insertOp([...list, Math.min(index, items.length)], item as Doc)
    : insertIntoNew([...list, 0], item, [])
}

/** Older works lack lists that came later. When two people add such a list at once, it gets the items of both. */
function insertIntoNew(path: Path, value: unknown, empty: Doc): JSONOp {
  const holder = path.slice(0, -1)
  return readShared(holder.slice(0, -1)) === undefined
    ? null
    : composeAll([insertOp(holder, empty), insertOp(path, value as Doc)])
}

export function insertIdOp(list: Path, id: string): JSONOp {
  return readShared<string[]>(list)?.includes(id) ? null : insertItemOp(list, id)
}

export function removeIdsOp(list: Path, ids: readonly string[]): JSONOp {
  const places = (readShared<string[]>(list) ?? []).flatMap((id, index) =>
    ids.includes(id) ? index : [],
  )
  // From the last one: those before it keep their places.
  return composeAll(places.reverse().map((index) => removeOp([...list, index])))
}

/** The path of the record with that id, in a list of records. */
export function findRecord(list: Path, id: number | string): Path | undefined {
  const index =
    readShared<{ id: number | string }[]>(list)?.findIndex((record) => record.id === id) ?? -1
  return index < 0 ? undefined : [...list, index]
}
