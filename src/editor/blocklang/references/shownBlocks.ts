import { type BlockSvg, type Field, withoutUndo } from '#blocks/tamber.ts'
import { setProjectModified } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'
import { DROPDOWN_PLACEHOLDER_OPTION_VALUE } from '#work/widgetTypes.ts'

import { getEditorWorkspace } from '../workspaces/editorWorkspace.ts'
import { finishScreen } from '../workspaces/restOfBlocks.ts'

/** The blocks of the screen on show. */
export function getShownBlocks(): BlockSvg[] {
  finishScreen()
  return getEditorWorkspace()?.get_all_blocks() ?? []
}

let isRefreshing = false

/** The open category may offer blocks that show the old names. Once is enough for many changes in a row. */
export function refreshToolbox(): void {
  if (isRefreshing) return
  isRefreshing = true
  queueMicrotask(() => {
    isRefreshing = false
    getEditorWorkspace()?.get_toolbox()?.refresh_selection()
  })
}

/** The field shows "?" from now on. That can't be undone: the thing that it named is gone. */
export function clearField(field: Field | undefined): void {
  if (!field || field.get_value() === DROPDOWN_PLACEHOLDER_OPTION_VALUE) return
  withoutUndo(() => field.set_value(DROPDOWN_PLACEHOLDER_OPTION_VALUE))
  // Only steps of undo tell by themselves that they still have to be saved.
  dispatchEditorAction(setProjectModified(true))
}
