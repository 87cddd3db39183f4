import { isCurrentScreenShown } from '#editor/editor.ts'

import { useEditor } from '../useEditor.ts'
import { useWorkspace } from './useWorkspace.ts'

import './blocks.css'

/** Where the first block belongs. */
export function BlocksHint() {
  const workspace = useWorkspace()
  const isFlyoutOpen = useEditor(({ block }) => block.flyoutVisible)
  // Whoever asks the workspace itself waits for all blocks of a large screen.
  const isAnyDrawn = workspace?.get_canvas()?.querySelector('.tamberPath')
  if (isFlyoutOpen || !workspace || isAnyDrawn) return null
  if (!isCurrentScreenShown() || workspace.get_top_elements().length > 0) return null
  return (
    <p className="blocks-hint">
      <strong>让它动起来</strong>
      从左边拖一块积木到这里
    </p>
  )
}
