import { useEffect, useReducer } from 'react'

import { Tamber, type WorkspaceSvg } from '#editor/editor.ts'

import { useEditor } from '../useEditor.ts'

/** Draws again at each change of the blocks. */
export function useWorkspace(): WorkspaceSvg | undefined {
  const [, redraw] = useReducer((count: number) => count + 1, 0)
  // Other blocks come without a word.
  useEditor(({ project }) => project.currentScreenIndex)
  useEditor(({ common }) => common.isProjectFinishedOpen)
  const workspace = Tamber.mainWorkspace
  useEffect(() => {
    const listener = workspace?.add_change_listener(() => redraw())
    return () => {
      if (listener) workspace?.remove_change_listener(listener)
    }
  }, [workspace])
  return workspace
}
