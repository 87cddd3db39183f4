import type { ProjectTasks } from '#editor/store/actions/taskActions.ts'
import type { TaskHandlers } from '#editor/store/handlerTask.ts'

import {
  cancelPackageTask,
  getPackageInfoTask,
  updateProjectPackageProgressTask,
} from './buildApp.ts'
import { packageProjectTask } from './packageProject.ts'
import { playProjectTask } from './playProject.ts'

export const packageHandlers = {
  ASYNC_GET_PACKAGE_INFO: getPackageInfoTask,
  ASYNC_PACKAGE_PROJECT: packageProjectTask,
  ASYNC_UPDATE_PROJECT_PACKAGE_PROGRESS: updateProjectPackageProgressTask,
  ASYNC_CANCEL_PACKAGE: cancelPackageTask,
  ASYNC_PLAY_PROJECT: playProjectTask,
} satisfies Partial<TaskHandlers<ProjectTasks>>
