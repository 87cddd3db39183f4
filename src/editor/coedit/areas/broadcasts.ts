import type { Path } from 'ot-json1'

import { isDeepEqual } from '#base/deepValues.ts'
import { asyncAddBroadcast } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { selectScreenById } from '#editor/store/selectors.ts'

import { insertItemOp, readRemoved, readShared, send, type ServerOp } from './sharedValues.ts'

const isBroadcast = (path: Path) =>
  path[0] === 'screens' && path[2] === 'broadcasts' && path.length === 4

export const broadcasts = {
  clientOp: {
    add: (screenId: string, name: string, index: number): void =>
      send(insertItemOp(['screens', screenId, 'broadcasts'], name, index)),
  },

  serverOp: {
    pick({ path, op }) {
      // Removing one isn't shared. This one only goes to another place.
      if (!isBroadcast(path) || op.p === undefined) return
      const payload = { screenId: path[1] as string, name: readRemoved<string>(path)! }
      dispatchEditorAction({ type: 'DELETE_BROADCAST', payload })
    },
    drop({ path }) {
      if (!isBroadcast(path)) return
      const screenId = path[1] as string
      // A new screen has brought them already.
      const shown = selectScreenById(editorStore.getState(), screenId)?.broadcasts
      if (isDeepEqual(shown, readShared(path.slice(0, 3)))) return
      const name = readShared<string>(path)
      dispatchEditorAction(asyncAddBroadcast(name, screenId, path[3] as number, undefined, false))
    },
  } satisfies ServerOp,
}
