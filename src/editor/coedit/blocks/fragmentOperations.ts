// Blocks with all that hangs on them: each record, link and comment has a component of its own.
import type { JSONOp } from 'ot-json1'

import { omit } from '#base/records.ts'
import { type I, Tamber } from '#blocks/tamber.ts'

import { composeAll } from '../changes.ts'
import {
  attempt,
  changeBlocks,
  getRecord,
  inSequence,
  removeAt,
  setAt,
} from './screenOperations.ts'

export const generate_create_op = (json: I.WorkspaceJson, piece: I.WorkspaceJson): JSONOp =>
  attempt('Generating Create Op', () => {
    const { blocks, connections, comments } = piece
    const maps = Object.keys(connections)
    const links = maps.flatMap((parent) =>
      Object.entries(connections[parent]!).map(([child, link]) => ({ parent, child, link })),
    )
    return inSequence(
      json,
      (now) =>
        composeAll([
          ...Object.values(blocks).map((record) => setAt(now, ['blocks', record.id], record)),
          ...maps.map((parent) => setAt(now, ['connections', parent], {})),
          ...Object.values(comments).map((record) => setAt(now, ['comments', record.id], record)),
        ]),
      (now) =>
        composeAll(
          links.map(({ parent, child, link }) => setAt(now, ['connections', parent, child], link)),
        ),
    )
  })

export const generate_delete_op = (json: I.WorkspaceJson, ids: readonly string[]): JSONOp =>
  attempt('Generating Delete Op', () =>
    composeAll(
      ids.flatMap((id) =>
        json.comments[id] ? [removeAt(json, ['comments', id])] : delete_block(json, id),
      ),
    ),
  )

function delete_block(json: I.WorkspaceJson, id: string): JSONOp[] {
  const { comment } = getRecord(json, id)
  return [
    removeAt(json, ['connections', id]),
    removeAt(json, ['blocks', id]),
    comment ? removeAt(json, ['comments', comment]) : null,
  ]
}

/**
 * The block has another shape. Only what differs is told: somebody else may be at work on what hangs on it.
 */
export function generate_mutate_op(
  json: I.WorkspaceJson,
  block: string,
  piece: I.WorkspaceJson,
): JSONOp {
  const old = Tamber.json.get_block_data_by_id(json, block)
  if (!old) return generate_create_op(json, piece)
  return changeBlocks(json, {
    blocks: { ...omit(json.blocks, Object.keys(old.blocks)), ...piece.blocks },
    connections: { ...omit(json.connections, Object.keys(old.connections)), ...piece.connections },
    comments: { ...omit(json.comments, Object.keys(old.comments)), ...piece.comments },
  })
}
