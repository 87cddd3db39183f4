import {
  dispatchAndWait,
  dispatchEditorAction,
  editorStore,
  isSavedProjectId,
} from '#editor/editor.ts'

import { showFailure } from './tellUser.ts'

export async function saveWork({ isAutoSave = false } = {}): Promise<void> {
  const { id } = editorStore.getState().project
  dispatchEditorAction({ type: 'SET_PROJECT_SAVE_PROGRESS_DIALOG', payload: true })
  try {
    await dispatchAndWait({
      type: 'ASYNC_SAVE_PROJECT',
      payload: { isUpdate: isSavedProjectId(id), isAutoSave, isNeedReport: true },
    })
  } catch (error) {
    console.error(error)
    dispatchEditorAction({ type: 'ASYNC_CANCEL_SAVE_PROJECT' })
    showFailure('没有保存成功，请再试一次')
  }
  dispatchEditorAction({ type: 'SET_PROJECT_SAVE_PROGRESS_DIALOG', payload: false })
}

export const askBeforeLeaving = (): void =>
  window.addEventListener('beforeunload', (event) => {
    const { common, oTState } = editorStore.getState()
    if (common.isProjectModified || common.saving || oTState.hasUnsentChanges)
      event.preventDefault()
  })
