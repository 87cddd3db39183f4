import { dispatchAndWait, dispatchEditorAction } from '#editor/editor.ts'

import { saveChanges, saveWork } from '../work/saveWork.ts'

/** What isn't saved yet becomes an earlier version, too. */
export async function restoreVersion(archiveId: string): Promise<void> {
  if (!(await saveChanges())) return
  await dispatchAndWait({ type: 'ASYNC_REVERT_HISTORY_VERSION', payload: { archiveId } })
  // The last run was of other blocks.
  dispatchEditorAction({ type: 'CLEAR_CONSOLE_MESSAGE' })
  // The service still has the newer one.
  dispatchEditorAction({ type: 'SET_PROJECT_MODIFIED', payload: true })
  await saveWork()
}
