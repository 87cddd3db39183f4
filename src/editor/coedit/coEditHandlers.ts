import {
  updateOnlineCooperationUserList,
  updateUserFocusOtInfoList,
} from '#editor/store/actions/creators.ts'
import type { CoEditTasks } from '#editor/store/actions/taskActions.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import type { TaskHandlers } from '#editor/store/handlerTask.ts'

export const coEditHandlers: TaskHandlers<CoEditTasks> = {
  ASYNC_UPDATE_ONLINE_COOPERATION_USER_LIST({ payload: { list } }) {
    dispatchEditorAction(updateOnlineCooperationUserList(list))
  },
  ASYNC_UPDATE_USER_FOCUS_OT_INFO({ payload: { info } }) {
    const list = editorStore.getState().oTState.userFocusOTInfoList
    const index = list.findIndex(({ userId }) => userId === info.userId)
    const changed =
      index < 0 ? list.push(info) : list.update(index, (old) => ({ ...old!, ...info }))
    dispatchEditorAction(updateUserFocusOtInfoList(changed))
  },
}
