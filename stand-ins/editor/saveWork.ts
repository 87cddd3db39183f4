import {
  dispatchAndWait,
  dispatchEditorAction,
  editorStore,
  isSavedProjectId,
  ProjectSaveError,
} from '#editor/editor.ts'

import { openSavedWork, tryToOpen } from './openWork.ts'
import { showFailure } from './tellUser.ts'

interface SaveOptions {
  isAutoSave?: boolean
  /** The copy is a work of its own. */
  isSaveAs?: boolean
  /** What another window has saved goes among the earlier versions. */
  replacesOther?: boolean
}

/** Gives whether the work is saved now. Else the user hears why. */
export async function saveWork({
  isAutoSave = false,
  isSaveAs = false,
  replacesOther = false,
}: SaveOptions = {}): Promise<boolean> {
  const { id } = editorStore.getState().project
  const isUpdate = isSavedProjectId(id) && !isSaveAs
  const sparesOtherVersion = !replacesOther
  dispatchEditorAction({ type: 'SET_PROJECT_SAVE_PROGRESS_DIALOG', payload: true })
  let workId: unknown
  try {
    workId = await dispatchAndWait({
      type: 'ASYNC_SAVE_PROJECT',
      payload: { isUpdate, isAutoSave, isSaveAs, isNeedReport: true, sparesOtherVersion },
    })
  } catch (error) {
    dispatchEditorAction({ type: 'ASYNC_CANCEL_SAVE_PROJECT' })
    explain(error as Error, id)
  }
  dispatchEditorAction({ type: 'SET_PROJECT_SAVE_PROGRESS_DIALOG', payload: false })
  return workId !== undefined
}

function explain(error: Error, workId: string): void {
  const onDeny = () => void tryToOpen(() => openSavedWork(workId))
  switch (error.message) {
    case ProjectSaveError.OTHER_VERSION:
      return void dispatchEditorAction({
        type: 'OPEN_CONFIRM_DIALOG',
        payload: {
          title: '这个作品在别处保存过',
          content: '保存这一份，那一份会留在历史版本里。打开那一份，这里还没保存的改动就没有了。',
          allowText: '保存这一份',
          onConfirm: () => void saveWork({ replacesOther: true }),
          denyText: '打开那一份',
          onDeny,
        },
      })
    case ProjectSaveError.SHARED_WORK:
      return void dispatchEditorAction({
        type: 'OPEN_CONFIRM_DIALOG',
        payload: {
          title: '这个作品正在一起编辑',
          content: '可以把这一份另存为副本。打开大家的那一份，这里还没保存的改动就没有了。',
          allowText: '另存为副本',
          onConfirm: () => void saveWork({ isSaveAs: true }),
          denyText: '打开大家的',
          onDeny,
        },
      })
    default:
      console.error(error)
      showFailure('没有保存成功，请再试一次')
  }
}

/** Others have the shared work as it is, also before it is saved. */
export function hasUnsavedChanges(): boolean {
  const { common, oTState } = editorStore.getState()
  return oTState.collWorkId ? oTState.hasUnsentChanges : common.isProjectModified
}

export const askBeforeLeaving = (): void =>
  window.addEventListener('beforeunload', (event) => {
    if (hasUnsavedChanges() || editorStore.getState().common.saving) event.preventDefault()
  })
