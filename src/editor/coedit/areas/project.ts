import { asyncChangeProjectTitle } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'

import { readShared, send, type ServerOp, setOp } from './sharedValues.ts'

export const projectOt = {
  clientOp: {
    changeProjectProperty: (key: string, value: unknown): void => send(setOp([key], value)),
  },
  serverOp: {
    drop({ path }) {
      if (path.length !== 1 || path[0] !== 'title') return
      dispatchEditorAction(asyncChangeProjectTitle(readShared(path), false))
    },
  } satisfies ServerOp,
}
