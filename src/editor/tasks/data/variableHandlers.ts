// What one does to the data that programs use.
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import {
  addBroadcast,
  setProjectModified,
  showCommonToastInfo,
} from '#editor/store/actions/creators.ts'
import type { VariableTasks } from '#editor/store/actions/taskActions.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'
import { getEditorMessage } from '#editor/store/getEditorMessage.ts'
import type { TaskHandlers } from '#editor/store/handlerTask.ts'

import { updateCloudDbColumns, updateDocumentFields } from './documents.ts'
import { arrayTasks, objectTasks, primitiveTasks } from './variables.ts'

export const variableHandlers: TaskHandlers<VariableTasks> = {
  ASYNC_ADD_PRIMITIVE_VARIABLE: ({ payload }) => primitiveTasks.add(payload.variableType, payload),
  ASYNC_ADD_ARRAY_VARIABLE: ({ payload }) => arrayTasks.add(payload.arrayType, payload),
  ASYNC_ADD_OBJECT_VARIABLE: ({ payload }) => objectTasks.add(payload.scopeType, payload),

  ASYNC_UPDATE_PRIMITIVE_VARIABLE_PROPERTY: ({ payload }) =>
    primitiveTasks.update(payload.variableType, payload),
  ASYNC_UPDATE_ARRAY_VARIABLE_PROPERTY: ({ payload }) =>
    arrayTasks.update(payload.arrayType, payload),
  ASYNC_UPDATE_OBJECT_VARIABLE_PROPERTY: ({ payload }) =>
    objectTasks.update(payload.scopeType, payload),

  ASYNC_DELETE_PRIMITIVE_VARIABLE: ({ payload }) =>
    primitiveTasks.remove(payload.variableType, payload),
  ASYNC_DELETE_ARRAY_VARIABLE: ({ payload }) => arrayTasks.remove(payload.arrayType, payload),
  ASYNC_DELETE_OBJECT_VARIABLE: ({ payload }) => objectTasks.remove(payload.scopeType, payload),

  ASYNC_ADD_BROADCAST({ payload: { name, screenId, index, setBlockValue, isEmitOT = true } }) {
    dispatchEditorAction(addBroadcast(name, screenId, index))
    dispatchEditorAction(setProjectModified(true))
    if (!isEmitOT) return
    oTHelper.broadcasts?.clientOp.add(screenId, name, index ?? 0)
    setBlockValue?.(name)
  },

  ASYNC_UPDATE_DOCUMENT_DATA: ({ payload }) => updateDocumentFields(payload),
  ASYNC_UPDATE_CLOUD_DB_DATA: ({ payload }) => updateCloudDbColumns(payload),
  ASYNC_OPEN_TOAST_ON_NOT_SELECT_DOCUMENT() {
    const message = getEditorMessage('noSelectDoc')
    dispatchEditorAction(showCommonToastInfo({ type: 'error', message, showCloseIcon: false }))
  },
}
