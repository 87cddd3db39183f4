// What one does to the data that works keep in the cloud.
import type { CloudSpaceTasks, ProjectTasks } from '#editor/store/actions/taskActions.ts'
import type { TaskHandlers } from '#editor/store/handlerTask.ts'

import { refreshAndCheckBindings } from './bindings.ts'
import {
  fetchDictKeys,
  fetchTableColumns,
  fetchTableRows,
  updateDictKeys,
  updateTableColumns,
} from './boundData.ts'
import { reconcileDatabaseWidgets } from './databaseWidgets.ts'
import { updateDictList, updateTableList } from './lists.ts'
import { rebindLoadedWidgets } from './rebinding.ts'
import { updateStorageFields } from './storageFields.ts'
import { fetchStorageFields, reconcileStorageWidgets } from './storageWidgets.ts'

/**
 * Maps each cloud task to the function that does it, in most cases after taking the payload out of
 * the task. Keys and columns come through here twice: a fetch task gets them and dispatches an
 * update task, which stores them and mends references. Rows need only their fetch task. The type
 * demands an entry for every cloud space task but the omitted one, so a new task without a handler
 * fails the type check.
 */
export const cloudSpaceHandlers: Omit<
  TaskHandlers<CloudSpaceTasks>,
  'ASYNC_FETCH_CLOUD_SPACE_LIST'
> = {
  ASYNC_UPDATE_CLOUD_DICT_LIST: ({ payload }) => updateDictList(payload),
  ASYNC_UPDATE_CLOUD_TABLE_LIST: ({ payload }) => updateTableList(payload),
  // The payload itself is the flag that decides whether a dialog names the freed widgets.
  ASYNC_CHECK_WIDGET_DATA_SOURCES_VALID: ({ payload }) => refreshAndCheckBindings(payload),
  ASYNC_INITIAL_CLOUD_SPACE_DATA: rebindLoadedWidgets,
  ASYNC_FETCH_CLOUD_DICT_KEYS_DETAIL: ({ payload }) => fetchDictKeys(payload),
  ASYNC_FETCH_CLOUD_TABLE_COLUMNS_DETAIL: ({ payload }) => fetchTableColumns(payload),
  ASYNC_FETCH_CLOUD_TABLE_DATA: ({ payload }) => fetchTableRows(payload),
  ASYNC_UPDATE_CLOUD_DICT_KEYS_DETAIL: ({ payload }) => updateDictKeys(payload),
  ASYNC_UPDATE_CLOUD_TABLE_COLUMNS_DETAIL: ({ payload }) => updateTableColumns(payload),
}

/**
 * With satisfies, the entries are checked against the project tasks, yet the type keeps exactly
 * these keys, so none of them counts as possibly undefined.
 */
export const cloudWidgetHandlers = {
  ASYNC_INITIAL_CLOUD_DB_DATA: reconcileStorageWidgets,
  ASYNC_INITIAL_CLOUD_DB_WIDGET: reconcileDatabaseWidgets,
  ASYNC_UPDATE_CLOUD_DATABASE_FIELDS: ({ payload }) => updateStorageFields(payload),
  ASYNC_FETCH_CLOUD_DATABASE_FIELDS: ({ payload }) => fetchStorageFields(payload),
} satisfies Partial<TaskHandlers<ProjectTasks>>
