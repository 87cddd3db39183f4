// What has just been done to the blocks. Others hear of it when it is over: before, they would see half of it.
import { type Doc, type JSONOp, type } from 'ot-json1'

import { coEditSession } from '../session.ts'

let untold: { op: JSONOp; doc: Doc } | undefined

/** The shared document with it. */
export const getDocument = (): Doc | undefined => untold?.doc ?? coEditSession.getDoc()

/** The document before the latest change of somebody else. */
export const getDocumentBefore = (): Doc | undefined =>
  untold?.doc ?? coEditSession.getPreviousDoc()

/** Throws when the document can't take the operation. */
export function keepUntold(op: JSONOp): void {
  if (!op) return
  untold = { doc: type.apply(getDocument(), op)!, op: type.compose(untold?.op ?? null, op) }
}

export function takeUntold(): JSONOp {
  const op = untold?.op ?? null
  untold = undefined
  return op
}

/** Somebody else's operation has reached the document before it. */
export function followOthers(theirs: JSONOp): void {
  const op = type.transformNoConflict(takeUntold(), theirs, 'right')
  keepUntold(op)
}
