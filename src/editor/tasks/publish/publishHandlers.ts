import type { ProjectTasks } from '#editor/store/actions/taskActions.ts'
import type { TaskHandlers } from '#editor/store/handlerTask.ts'

import { publishWorkToCommunityTask, publishWorkToH5Task } from './publishWork.ts'
import { exportProjectAsJsonTask, getProjectShareInfoTask } from './shareProject.ts'

export const publishHandlers = {
  PUBLISH_WORK_TO_COMMUNITY: publishWorkToCommunityTask,
  PUBLISH_WORK_TO_H5: publishWorkToH5Task,
  ASYNC_EXPORT_PROJECT_AS_JSON: exportProjectAsJsonTask,
  ASYNC_GET_PROJECT_SHARE_INFO: getProjectShareInfoTask,
} satisfies Partial<TaskHandlers<ProjectTasks>>
