/*
 * Renames the open project, marks it as modified and, unless told otherwise, passes the new title
 * on to co-editors.
 */
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import { changeProjectTitle, setProjectModified } from '#editor/store/actions/creators.ts'
import type { ProjectTasks } from '#editor/store/actions/taskActions.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'

export function changeTitle({
  title,
  isEmitOT = true,
}: ProjectTasks['ASYNC_CHANGE_PROJECT_TITLE']): void {
  dispatchEditorAction(changeProjectTitle(title))
  dispatchEditorAction(setProjectModified(true))
  // Without a shared document there is nobody to tell, and the call is skipped.
  if (isEmitOT) oTHelper.projectOt?.clientOp.changeProjectProperty('title', title)
}
