// One editor on the page, and somebody else whose changes tests write out.
import { type Doc, insertOp, type JSONOp, type Path, replaceOp } from 'ot-json1'
import { expect } from 'vitest'

import { copyAsJson } from '#base/deepValues.ts'
import { inGroup } from '#blocks/core/events/withoutEvents.ts'
import type { BlockSvg, I } from '#blocks/tamber.ts'
import type { WorkspacesRecord } from '#editor/blocklang/workspaces/workspaceData.ts'
import { composeAll } from '#editor/coedit/changes.ts'

import { type SavedBlock, savedBlocks } from '../../../../samples/source/savedBlocks.ts'
import { SharedWork } from '../../../../stand-ins/services/sharedWork.ts'
import { makeDice } from '../../../dice.ts'
import { editor } from './editorWindow.ts'

const { workspace, workspaceManager } = editor
const friend = { send: () => {} }
let work = new SharedWork()

/** Screen A is on show. */
export async function share(screens: Record<string, (SavedBlock | SavedBlock[])[]>): Promise<void> {
  editor.workspace.cancel_current_gesture()
  const records = Object.entries(screens).map(([screenId, stacks]) => {
    const workspaceJson = savedBlocks(...stacks)
    return [screenId, { screenId, workspaceJson, workspaceOffset: { x: 0, y: 0 } }]
  })
  workspaceManager.replaceWorkspaces(Object.fromEntries(records) as WorkspacesRecord)
  workspaceManager.selectWorkspaceByScreenId('A')
  work = new SharedWork()
  const doc = copyAsJson({ tamber: workspaceManager.getWorkspacesRecord() }) as unknown as Doc
  work.receive(friend, 'set_doc', { doc })
  await open()
}

/** As after a reload of the page. */
export const open = (): Promise<void> => editor.join(work, makeDice(1))

export const at = (...path: Path): Path => ['tamber', 'A', 'workspaceJson', ...path]

/** Somebody else does it, and this editor has heard of it. */
export async function changeAsFriend(...ops: JSONOp[]): Promise<void> {
  work.receive(friend, 'operation', { revision: work.history.length, op: [[composeAll(ops)]] })
  await expect
    .poll(() => editor.coEditSession.client!.revision)
    .toBeGreaterThanOrEqual(work.history.length)
}

/** The block's note is theirs from then on. */
export const writeNoteAsFriend = (blockId: string, like: I.CommentJson, text: string) =>
  changeAsFriend(
    insertOp(at('comments', 'THEIRS'), { ...like, id: 'THEIRS', text } as unknown as Doc),
    replaceOp(at('blocks', blockId, 'comment'), true, 'THEIRS'),
  )

/** What the others have. */
export const getShared = (): WorkspacesRecord =>
  (work.doc as unknown as { tamber: WorkspacesRecord }).tamber
export const getNotes = () => getShared().A!.workspaceJson.comments
export const countChanges = (): number => work.history.length

/** Takes the call of the last function out of the toolbox. */
export function addCall(group: string | true = true): BlockSvg {
  const functions = workspaceManager.getCurrentScreenWorkspaceData()!.getProcedureManager()
  const offered = functions.get_all_procedures_xml()
  return inGroup(group, () => editor.Tamber.xml.dom_to_block(offered.at(-1)!, workspace))
}
