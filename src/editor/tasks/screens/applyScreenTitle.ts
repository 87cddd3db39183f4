import { renameScreenReferences } from '#editor/blocklang/references/refreshers.ts'
import { toolboxManager } from '#editor/blocklang/toolbox/toolboxManager.ts'
import { updateProjectScreenTitle } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'

/** The toolbox and the blocks call the screen so, too. */
export function applyScreenTitle(screenId: string, title: string): void {
  toolboxManager.updateToolBoxWidgetTitle(screenId, title)
  renameScreenReferences(screenId, title)
  dispatchEditorAction(updateProjectScreenTitle(screenId, title))
}
