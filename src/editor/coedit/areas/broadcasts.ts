import { isDeepEqual } from '#base/deepValues.ts'
import { asyncAddBroadcast } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { selectScreenById } from '#editor/store/selectors.ts'

import { insertItemOp, readShared, send, type ServerOp } from './sharedValues.ts'

export const broadcasts = {
  clientOp: {
    add: (screenId: string, name: string, index: number): void =>
      send(insertItemOp(['screens', screenId, 'broadcasts'], name, index)),
  },

  serverOp: {
    drop({ path }) {
      const [root, screenId, list] = path as string[]
      if (root !== 'screens' || list !== 'broadcasts' || path.length !== 4) return
      // A new screen has brought them already.
      const shown = selectScreenById(editorStore.getState(), screenId!)?.broadcasts
      if (isDeepEqual(shown, readShared(path.slice(0, 3)))) return
      const name = readShared<string>(path)
      dispatchEditorAction(asyncAddBroadcast(name, screenId, path[3] as number, undefined, false))
    },
  } satisfies ServerOp,
}
