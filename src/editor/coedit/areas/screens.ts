import { moveOp } from 'ot-json1'

import type { WorkspaceRecord } from '#editor/blocklang/workspaces/workspaceData.ts'
import { readScreen } from '#editor/project/readProjectJson.ts'
import { deserializeScreen, serializeScreen } from '#editor/project/savedScreens.ts'
import {
  addProjectScreen,
  asyncRemoveProjectScreen,
  asyncUpdateProjectScreenCommonAttribute,
  sortScreenByScreenIds,
} from '#editor/store/actions/creators.ts'
import { watchScreenVariables } from '#editor/store/dataWatch/screenVariables.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import type { ProjectScreen } from '#editor/store/records.ts'
import {
  selectCurrentScreen,
  selectProjectScreens,
  selectScreenById,
} from '#editor/store/selectors.ts'
import { setWidgetById } from '#work/editorWidgetMap.ts'

import { tellOfDeletedScreen } from '../notices.ts'
import {
  copyShared,
  insertItemOp,
  readShared,
  removeIdsOp,
  send,
  type ServerOp,
  setOp,
} from './sharedValues.ts'

export const screen = {
  clientOp: {
    /** With its blocks: nobody shall open it without them. */
    addScreen: (
      record: ProjectScreen,
      index: number,
      workspace: WorkspaceRecord | undefined,
    ): void =>
      send(
        setOp(['tamber', record.id], workspace),
        setOp(['screens', record.id], serializeScreen(record)),
        insertItemOp(['screenIds'], record.id, index),
      ),
    removeScreen: (_index: number, screenId: string): void =>
      send(
        setOp(['screens', screenId], undefined),
        removeIdsOp(['screenIds'], [screenId]),
        setOp(['tamber', screenId], undefined),
      ),
    moveScreen: (from: number, to: number): void =>
      send(moveOp(['screenIds', from], ['screenIds', to])),
    updateScreenStyle: (screenId: string, key: string, value: unknown): void =>
      send(setOp(['screens', screenId, key], value)),
  },

  serverOp: {
    pick({ path }) {
      const [root, screenId] = path as string[]
      if (root !== 'screens' || path.length !== 2) return
      const remove = () => removeRemotely(screenId!)
      // The screens that take the place of the only one come with the same change.
      if (selectProjectScreens(editorStore.getState()).size === 1) queueMicrotask(remove)
      else remove()
    },
    drop({ path }) {
      const [root, screenId, key] = path as string[]
      if (root === 'screenIds') sortScreens()
      if (root !== 'screens') return
      if (path.length === 2) addRemoteScreen(screenId!)
      if (path.length === 3) {
        dispatchEditorAction(
          asyncUpdateProjectScreenCommonAttribute(screenId, key, copyShared(path), false),
        )
      }
    },
  } satisfies ServerOp,
}

function removeRemotely(screenId: string): void {
  const shown = selectCurrentScreen(editorStore.getState())
  dispatchEditorAction(asyncRemoveProjectScreen(screenId, false))
  // Another screen shows now.
  if (shown?.id === screenId) tellOfDeletedScreen(shown.title)
}

function addRemoteScreen(screenId: string): void {
  const given = copyShared<object>(['screens', screenId])
  if (!given || selectScreenById(editorStore.getState(), screenId)) return
  const saved = readScreen(screenId, given)
  for (const widget of Object.values(saved.widgets)) setWidgetById(widget.id, widget)
  const added = deserializeScreen(saved)
  dispatchEditorAction(addProjectScreen(added))
  watchScreenVariables(added)
  sortScreens()
}

function sortScreens(): void {
  const shared = readShared<string[]>(['screenIds'])
  if (!shared) return
  // Screens that go with the same change are still here, and have more to take along.
  const leaving = selectProjectScreens(editorStore.getState())
    .toArray()
    .flatMap(({ id }) => (shared.includes(id) ? [] : id))
  dispatchEditorAction(sortScreenByScreenIds([...shared, ...leaving]))
}
