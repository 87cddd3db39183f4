import { useEffect } from 'react'

import { selectIsReader, Tamber, toolboxManager } from '#editor/editor.ts'

import './readerMode.css'
import { useEditor } from './useEditor.ts'

/** Who may only look finds nothing to change the work with. He goes through its screens, and plays it. */
export function useReaderMode(): void {
  const isReader = useEditor(selectIsReader)
  useEffect(() => {
    const workspace = Tamber.mainWorkspace
    if (!isReader || !workspace) return
    toolboxManager.setSelectedItem()
    workspace.utils.hide_chaff()
    workspace.set_read_only(true)
    document.body.classList.add('reader')
    return () => {
      workspace.set_read_only(false)
      document.body.classList.remove('reader')
      // What friends have added meanwhile takes no presses yet.
      for (const block of workspace.get_all_blocks()) block.init_events()
      for (const comment of workspace.get_top_comments()) comment.init_events()
    }
  }, [isReader])
}
