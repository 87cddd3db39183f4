import type { Doc, JSONOp } from 'ot-json1'

import type { I } from '#blocks/tamber.ts'

import { listComponents, lookUp } from '../operations.ts'
import { coEditSession } from '../session.ts'
import { compareSoon, getStoredBlocks, inScreen } from './compareScreen.ts'
import { setAt } from './screenOperations.ts'
import { keepUntold } from './untoldChanges.ts'

/**
 * Two editors may fill a new input at once, each with a shadow block of the same id. The other editor's block has
 * taken the place of the block here, but keeps what has been typed here.
 */
export function keepTypedValues(screenId: string, theirs: JSONOp): void {
  const { client } = coEditSession
  for (const { path, op } of listComponents(theirs)) {
    if (path.length !== 5 || path[3] !== 'blocks' || !('i' in op)) continue
    const find = (doc: Doc | undefined) => lookUp(doc, path) as unknown as I.BlockJson | undefined
    const own = find(client?.adapter.getPreviousDoc())
    if (!own?.is_shadow || !isTyped(own) || find(client?.confirmed)) continue
    for (const key of ['fields', 'field_extra_attr'] as const) {
      const op = setAt(getStoredBlocks(screenId)!, ['blocks', own.id, key], own[key])
      keepUntold(inScreen(screenId, op))
    }
    compareSoon()
  }
}

const isTyped = ({ field_extra_attr }: I.BlockJson) =>
  Object.values(field_extra_attr).some((extra) => extra.has_been_edited)
