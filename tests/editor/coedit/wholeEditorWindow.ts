// A whole editor in a frame: its screens and widgets, and the blocks of the screen on show.
import type { Doc } from 'ot-json1'

import { workspaceManager } from '#editor/blocklang/workspaces/workspaceManager.ts'
import { withMendedBlocks } from '#editor/coedit/blocks/screenBlocks.ts'
import type { Connection } from '#editor/coedit/coeditSocket.ts'
import { serializeScreen } from '#editor/project/savedScreens.ts'
import { dispatchAndWait } from '#editor/store/editorStore.ts'

import type { Dice } from '../../dice.ts'
import { editor as blockEditor } from './blocks/editorWindow.ts'
// Its tasks take the place of those that blocks alone need.
import * as sharingEditor from './sharingEditor.ts'

const { workspace, editSomething } = blockEditor
const { act, getProject } = sharingEditor

/** What people have made, by id, each with what it goes with: its screen, and the widget around it. */
function listThings(): Map<string, string[]> {
  const things = new Map<string, string[]>()
  for (const id of getProject().globalWidgetIds) things.set(id, [])
  const workspaces = workspaceManager.getWorkspacesRecord()
  for (const screen of getProject().screens) {
    things.set(screen.id, [])
    for (const { id, parentId = '' } of Object.values(serializeScreen(screen).widgets)) {
      things.set(id, [screen.id, parentId])
    }
    for (const { id, is_shadow } of Object.values(workspaces[screen.id]!.workspaceJson.blocks)) {
      if (!is_shadow) things.set(id, [screen.id])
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
  coEditSession: sharingEditor.coEditSession,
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

  async goBackTo(version: Doc): Promise<void> {
    const json = withMendedBlocks(version)
    await dispatchAndWait({ type: 'IMPORT_PROJECT_FROM_TO_DOC', payload: { json } })
    await sharingEditor.coEditSession.client!.forceSetDoc()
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
