import { TU, type WorkspaceSvg } from '#blocks/tamber.ts'
import { getEditorMessage } from '#editor/store/getEditorMessage.ts'

/**
 * Tells that the blocks can't be shown, and takes no new ones in their place: these would be lost. Gives the
 * function that takes the cover away.
 */
export function coverBlocks(workspace: WorkspaceSvg): () => void {
  const { options } = workspace
  const { maxBlocks } = options
  options.maxBlocks = 0
  const cover = TU.dom.create_dom('p', { class: 'toviUnreadableScreen', role: 'alert' }, [
    TU.dom.create_dom('strong', {}, getEditorMessage('unreadableScreen')),
    getEditorMessage('unreadableScreenTips'),
  ])
  workspace.get_injection_div()?.append(cover)
  return () => {
    options.maxBlocks = maxBlocks
    cover.remove()
  }
}
