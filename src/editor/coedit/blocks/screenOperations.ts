// Small operations on the blocks of one screen, from which those for events are put together.
import { type Doc, insertOp, type JSONOp, type Path, removeOp, replaceOp, type } from 'ot-json1'

import { copyAsJson } from '#base/deepValues.ts'
import { mapValues } from '#base/records.ts'
import type { I } from '#blocks/tamber.ts'

import { changesOfBlocks } from '../changes.ts'
import { lookUp } from '../operations.ts'

const find = (json: I.WorkspaceJson, path: Path) => lookUp(json as unknown as Doc, path)

/**
 * Puts the value there, whatever the document has. It refuses operations that don't fit, and somebody
 * else may have changed it, or an old work lacks the key.
 */
export function setAt(json: I.WorkspaceJson, path: Path, value: unknown): JSONOp {
  const plain = copyAsJson(value) as Doc
  const old = find(json, path)
  if (old !== undefined) return replaceOp(path, old, plain)
  // Somebody else has taken the block or comment away. Nobody could load half a record.
  if (path[0] !== 'connections' && path.length > 2 && !find(json, path.slice(0, 2))) return null
  const depth = path.findIndex((_, index) => find(json, path.slice(0, index + 1)) === undefined) + 1
  const wrap = (inner: Doc, key: string | number): Doc => ({ [key]: inner })
  return insertOp(path.slice(0, depth), path.slice(depth).reduceRight(wrap, plain))
}

export const removeAt = (json: I.WorkspaceJson, path: Path): JSONOp =>
  find(json, path) === undefined ? null : removeOp(path)

export const applyTo = (json: I.WorkspaceJson, op: JSONOp): I.WorkspaceJson =>
  type.apply(json as unknown as Doc, op) as unknown as I.WorkspaceJson

/** The operation from the stored blocks to the shown ones, whatever has happened between. */
export function changeBlocks(stored: I.WorkspaceJson, shown: I.WorkspaceJson): JSONOp {
  const blocks = mapValues(shown.blocks, (record) => {
    const known = stored.blocks[record.id]
    // For others a new place means that the block has come loose.
    const isPlaced = record === known || !record.parent_id || !known?.location
    return isPlaced ? record : { ...record, location: known.location }
  })
  const after = mapValues({ ...shown, blocks }, (records, kind) =>
    mapValues(records as Record<string, unknown>, (record, id) =>
      // Most are the same, and a large screen takes its time to copy.
      record === stored[kind as keyof I.WorkspaceJson]?.[id] ? record : copyAsJson(record),
    ),
  )
  return changesOfBlocks(stored as unknown as Doc, after as unknown as Doc)
}

/** Each step sees what those before it have done. */
export function inSequence(
  json: I.WorkspaceJson,
  ...steps: ((json: I.WorkspaceJson) => JSONOp)[]
): JSONOp {
  let [all, now]: [JSONOp, I.WorkspaceJson] = [null, json]
  for (const step of steps) {
    const op = step(now)
    all = type.compose(all, op)
    now = applyTo(now, op)
  }
  return all
}

export function getRecord(json: I.WorkspaceJson, id: string): I.BlockJson {
  const record = json.blocks[id]
  if (!record) throw new Error(`Cannot find block ${id} in json.`)
  return record
}

export const logFailure = (stage: string, ...details: unknown[]): void =>
  console.error(`Error when transform to op [${stage}]: `, ...details)

/** A change that can't be told is left out: the comparison afterwards makes up for it. */
export function attempt(stage: string, generate: () => JSONOp): JSONOp {
  try {
    return generate()
  } catch (error) {
    logFailure(stage, error)
    return null
  }
}
