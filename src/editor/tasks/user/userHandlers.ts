import { setCrashReportUser } from '#base/crashReports.ts'
import { coEditSession } from '#editor/coedit/session.ts'
import {
  asyncCreateProject,
  asyncInitialCloudSpaceData,
  initialOtState,
  setCourseList,
  setTemplateList,
  setUserInfo,
} from '#editor/store/actions/creators.ts'
import type { UserTasks } from '#editor/store/actions/taskActions.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'
import type { TaskHandlers } from '#editor/store/handlerTask.ts'
import type { UserInfo } from '#editor/store/records.ts'
import { getCourseList, getSampleList } from '#editor/tasks/backend/courses.ts'
import { forgetCloudSpaceLists } from '#editor/tasks/cloud/lists.ts'
import { goOnUploading } from '#editor/tasks/uploads/uploadWorkResources.ts'
import { loadedWidgetMap } from '#work/editorWidgetMap.ts'

export const userHandlers: TaskHandlers<UserTasks> = {
  async ASYNC_GET_COURSE_LIST() {
    dispatchEditorAction(setCourseList(await getCourseList()))
  },
  async ASYNC_GET_TEMPLATE_LIST() {
    dispatchEditorAction(setTemplateList(await getSampleList()))
  },
  ASYNC_SET_USER_INFO({ payload: user }) {
    dispatchEditorAction(setUserInfo(user))
    return user ? signIn(user) : signOut()
  },
}

function signIn({ id, nickname }: UserInfo): void {
  setCrashReportUser({ id, name: nickname })
  // A file from the disk still waits for a copy of its data in the cloud.
  if (loadedWidgetMap.size) dispatchEditorAction(asyncInitialCloudSpaceData())
  goOnUploading()
}

/** The open project was the user's: a new one takes its place. */
function signOut(): void {
  coEditSession.disconnect()
  dispatchEditorAction(asyncCreateProject({}))
  dispatchEditorAction(initialOtState())
  forgetCloudSpaceLists()
  setCrashReportUser(null)
}
