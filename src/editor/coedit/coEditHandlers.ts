import { updateOnlineCooperationUserList } from '#editor/store/actions/creators.ts'
import type { CoEditTasks } from '#editor/store/actions/taskActions.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'
import type { TaskHandlers } from '#editor/store/handlerTask.ts'

export const coEditHandlers: Partial<TaskHandlers<CoEditTasks>> = {
  ASYNC_UPDATE_ONLINE_COOPERATION_USER_LIST({ payload: { list } }) {
    dispatchEditorAction(updateOnlineCooperationUserList(list))
  },
}
