// What everybody works on: told when it changes, and again and again for those who come later.
import {
  asyncUpdateUserFocusOtInfo,
  updateOnlineCooperationUserColorRecord,
} from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { WITHOUT_FOCUS } from '#editor/store/enumerations.ts'
import type { UserFocusInfo } from '#editor/store/records.ts'
import { selectCurrentScreenId } from '#editor/store/selectors.ts'

import type { CoEditCustomEvent, CustomEventArea } from './coEditors.ts'
import { coEditSession } from './session.ts'

const send = (event: CoEditCustomEvent) => coEditSession.client?.emitCustomEvent(event)

export const customEvent: CustomEventArea = {
  emit: {
    focusItem(type, id = '') {
      const state = editorStore.getState()
      const info: UserFocusInfo = {
        userId: state.common.userInfo?.id ?? -1,
        path: {
          id,
          screenId: selectCurrentScreenId(state) ?? '',
          type: id ? type : WITHOUT_FOCUS,
        },
      }
      send({ type: 'USER_FOCUS', data: info })
      focusHeartbeat.runIntervalTask(info)
    },
    userColors: (colors) => send({ type: 'USER_COLORS', data: colors }),
    cloudDb: (type, id, name, fields) =>
      send({ type: 'CLOUD_DATABASE', data: { type, id, name, fields } }),
  },

  accept(event) {
    switch (event.type) {
      case 'USER_COLORS':
        dispatchEditorAction(updateOnlineCooperationUserColorRecord(event.data))
        break
      case 'USER_FOCUS':
        dispatchEditorAction(asyncUpdateUserFocusOtInfo(event.data))
        break
      case 'WORK_SAVED':
        coEditSession.client?.noteSaved(event.data.revision)
        break
      case 'WORK_SAVED_IN_PART':
        coEditSession.client?.noteSavedInPart()
    }
  },
}

/** The last focus goes on, also when another session follows. */
const focusHeartbeat = {
  intervalTime: 10_000,
  timeId: undefined as ReturnType<typeof setInterval> | undefined,

  runIntervalTask(info: UserFocusInfo): void {
    clearInterval(this.timeId)
    this.timeId = setInterval(() => {
      if (info.path.type !== WITHOUT_FOCUS) send({ type: 'USER_FOCUS', data: info })
    }, this.intervalTime)
  },
}
