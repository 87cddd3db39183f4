// A whole editor in a frame: its screens and widgets, and the blocks of the screen on show.
import { workspaceManager } from '#editor/blocklang/workspaces/workspaceManager.ts'
import type { Connection } from '#editor/coedit/coeditSocket.ts'

import type { Dice } from '../../dice.ts'
import { editor as blockEditor } from './blocks/editorWindow.ts'
// Its tasks take the place of those that blocks alone need.
import * as sharingEditor from './sharingEditor.ts'

const { workspace, editSomething } = blockEditor
const { act, getProject } = sharingEditor

/** Blocks and notes, too. */
function listThings(): Map<string, string[]> {
  const things = sharingEditor.listThings()
  const workspaces = workspaceManager.getWorkspacesRecord()
  for (const screen of getProject().screens) {
    const { blocks, comments } = workspaces[screen.id]!.workspaceJson
    for (const { id, is_shadow } of Object.values(blocks)) {
      if (!is_shadow && !blockEditor.isOnItsWay(id)) things.set(id, [screen.id])
    }
    for (const { id, parent_id } of Object.values(comments)) {
      things.set(id, [screen.id, parent_id ?? ''])
    }
  }
  return things
}

export const editor = {
  openProject: sharingEditor.openProject,
  share: (connect: () => Connection): void => sharingEditor.share(connect),
  getShared: sharingEditor.getShared,
  getShown: sharingEditor.getShown,
  listUntold: sharingEditor.listUntold,
  goBack: sharingEditor.goBack,
  coEditSession: sharingEditor.coEditSession,
  letGo: blockEditor.letGo,
  screensOfPulled: blockEditor.screensOfPulled,
  listThings,

  /** Each does something that people do. Gives what was there before, and what is there then. */
  createEdits(roll: Dice, name: string) {
    const doTask = sharingEditor.createRandomTasks(roll, name)
    return () => {
      const before = listThings()
      const action = roll(10)
      if (action < 4) doTask()
      else if (action < 9) editSomething(roll)
      else workspace.undo(roll(3) === 0)
      return { before, after: listThings() }
    }
  },

  /** Of all screens, as somebody sees them who goes through them. */
  readBlocks: () =>
    Object.fromEntries(
      getProject()
        .screens.toArray()
        .map(({ id }, index) => {
          act('ASYNC_SET_PROJECT_CURRENT_SCREEN_INDEX', { index })
          return [id, blockEditor.read()]
        }),
    ),
}
export type WholeEditor = typeof editor
Object.assign(globalThis, { editor })
