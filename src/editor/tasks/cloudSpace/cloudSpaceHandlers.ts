/*
 * Puts a new list of cloud dictionaries or tables into the editor's store and, if the task has
 * isEmitOT set, hands the same list to the cloudSpace client. The store comes first; without such
 * a client the second step is left out.
 */
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import {
  updateCloudSpaceDictList,
  updateCloudSpaceTableList,
} from '#editor/store/actions/creators.ts'
import type { CloudSpaceTasks } from '#editor/store/actions/taskActions.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'
import type { TaskHandlers } from '#editor/store/handlerTask.ts'

export const cloudSpaceHandlers: Partial<TaskHandlers<CloudSpaceTasks>> = {
  ASYNC_UPDATE_CLOUD_DICT_LIST({ payload: { list, isEmitOT } }) {
    dispatchEditorAction(updateCloudSpaceDictList(list))
    if (isEmitOT) oTHelper.cloudSpace?.clientOp.updateCloudDictList(list)
  },
  ASYNC_UPDATE_CLOUD_TABLE_LIST({ payload: { list, isEmitOT } }) {
    dispatchEditorAction(updateCloudSpaceTableList(list))
    if (isEmitOT) oTHelper.cloudSpace?.clientOp.updateCloudTableList(list)
  },
}
