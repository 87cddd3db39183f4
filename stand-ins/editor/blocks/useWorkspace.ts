import { useEffect, useReducer } from 'react'

import { Tamber, type WorkspaceSvg } from '#editor/editor.ts'

import { useEditor } from '../useEditor.ts'

/** Draws again at each change of the blocks. */
export function useWorkspace(): WorkspaceSvg | undefined {
  const [, redraw] = useReducer((count: number) => count + 1, 0)
  // No event tells of the blocks of another screen.
  useEditor(({ project }) => project.currentScreenIndex)
  useEditor(({ common }) => common.isProjectFinishedOpen)
  const workspace = Tamber.mainWorkspace
  useEffect(() => {
    const canvas = workspace?.get_canvas()
    if (!canvas) return
    const listener = workspace!.add_change_listener(() => redraw())
    // A friend's blocks fire no events here.
    const observer = new MutationObserver(redraw)
    observer.observe(canvas, { childList: true })
    return () => {
      workspace!.remove_change_listener(listener)
      observer.disconnect()
    }
  }, [workspace])
  return workspace
}
