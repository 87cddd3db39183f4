/*
 * Keeps the broadcast names of the screens in step between the shared project and the editor's
 * store. Local additions go out as insert operations, while incoming picks and drops become store
 * actions that take their values from the shared data.
 */
import type { Path } from 'ot-json1'

import { isDeepEqual } from '#base/deepValues.ts'
import {
  asyncAddBroadcast,
  asyncUpdateProjectScreenCommonAttribute,
} from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { selectScreenById } from '#editor/store/selectors.ts'

import { copyShared, insertItemOp, readShared, send, type ServerOp } from './sharedValues.ts'

/**
 * Matches a single entry, such as ['screens', id, 'broadcasts', 2], but not a whole list or
 * screen.
 */
const isBroadcast = (path: Path) =>
  path[0] === 'screens' && path[2] === 'broadcasts' && path.length === 4

export const broadcasts = {
  clientOp: {
    add: (screenId: string, name: string, index: number): void =>
      send(insertItemOp(['screens', screenId, 'broadcasts'], name, index)),
  },

  serverOp: {
    pick({ path }) {
      if (!isBroadcast(path)) return
      // The first three parts lead to the list itself, which replaces the one in the store as a
      // whole.
      const shared = copyShared<string[]>(path.slice(0, 3))
      dispatchEditorAction(
        asyncUpdateProjectScreenCommonAttribute(path[1] as string, 'broadcasts', shared, false),
      )
    },
    drop({ path }) {
      if (!isBroadcast(path)) return
      const screenId = path[1] as string
      // A new screen has brought its broadcasts already, and a broadcast that only moves is there.
      const shown = selectScreenById(editorStore.getState(), screenId)?.broadcasts
      // Adding the name to a list that already matches would show it twice.
      if (isDeepEqual(shown, readShared(path.slice(0, 3)))) return
      const name = readShared<string>(path)
      dispatchEditorAction(asyncAddBroadcast(name, screenId, path[3] as number, undefined, false))
    },
  } satisfies ServerOp,
}
