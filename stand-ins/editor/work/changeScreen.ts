import { dispatchEditorAction } from '#editor/editor.ts'
import type { ScreenRecord } from '#work/records.ts'

export const changeScreen = (screenId: string, key: keyof ScreenRecord, value: unknown): void =>
  void dispatchEditorAction({
    type: 'ASYNC_UPDATE_PROJECT_SCREEN_COMMON_ATTRIBUTE',
    payload: { screenId, key, value },
  })
