import { oTHelper } from '#editor/coedit/oTHelper.ts'
import type { ResourceTasks } from '#editor/store/actions/taskActions.ts'
import {
  addIconState,
  addSoundState,
  asyncUpdateProjectWidgetCommonAttribute,
} from '#editor/store/actions/creators.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'
import type { TaskHandlers } from '#editor/store/handlerTask.ts'
import { getWidgetById } from '#work/editorWidgetMap.ts'
import { WidgetType } from '#work/widgetTypes.ts'

export const resourceHandlers: Partial<TaskHandlers<ResourceTasks>> = {
  ASYNC_IMPORT_SOUND_TO_AUDIO_WIDGET({ payload: { soundFile, widgetId } }) {
    if (!soundFile || getWidgetById(widgetId)?.type !== WidgetType.AUDIO_WIDGET) return
    dispatchEditorAction(
      asyncUpdateProjectWidgetCommonAttribute(widgetId, 'fileId', soundFile.id, true, true),
    )
  },
  ASYNC_ADD_SOUND_FROM_RESOURCE({ payload: { soundFiles, isEmitOT = true } }) {
    dispatchEditorAction(addSoundState(soundFiles))
    if (isEmitOT) oTHelper.soundFileList?.clientOp.add(soundFiles)
  },
  ASYNC_ADD_ICON_FROM_RESOURCE({ payload: { iconFiles, isEmitOT = true } }) {
    dispatchEditorAction(addIconState(iconFiles))
    if (isEmitOT) oTHelper.iconFileList?.clientOp.add(iconFiles)
  },
}
