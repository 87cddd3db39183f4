import { TU, type WorkspaceSvg } from '#blocks/tamber.ts'
import { getEditorMessage } from '#editor/store/getEditorMessage.ts'

/**
 * Tells that the blocks can't be shown, and takes none in their place: what one built there would be lost.
 * Gives what ends it.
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
