import { renameWidgetReferences } from '#editor/blocklang/references/refreshers.ts'
import { toolboxManager } from '#editor/blocklang/toolbox/toolboxManager.ts'
import { getSavedWorkId } from '#editor/project/isSavedProjectId.ts'
import {
  setProjectModified,
  updateDataWatchVariableProperty,
} from '#editor/store/actions/creators.ts'
import type { ProjectTasks } from '#editor/store/actions/taskActions.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'
import { renameCloudStorageDict } from '#editor/tasks/backend/storageDictionaries.ts'
import { renameCloudDb } from '#services/cloudDbAdministration.ts'
import { getWidgetById, replaceWidgetAttribute, setWidgetTitle } from '#work/editorWidgetMap.ts'
import type { WidgetRecord } from '#work/records.ts'
import { getWidgetDisplayTitle } from '#work/widgetDisplayTitle.ts'
import { getWidgetProperty } from '#work/widgetTypeRegistry.ts'
import { WidgetType } from '#work/widgetTypes.ts'

import { redraw, sendWidgetProperty } from './widgetProperties.ts'

export async function renameWidget({
  widgetId,
  title,
  isEmitOT = true,
  ...areas
}: ProjectTasks['ASYNC_UPDATE_PROJECT_WIDGET_TITLE']): Promise<void> {
  const widget = getWidgetById(widgetId)
  if (!widget) return
  // What a co-editor renames has its new name in the cloud already.
  const renaming = isEmitOT && renameInCloud(widget, title)
  const name = renaming ? await renaming : title
  if (getWidgetById(widgetId) !== widget) return

  setWidgetTitle(widgetId, name)
  // Extension widgets may have a property of that name for themselves.
  if (!getWidgetProperty(widget.type, 'name')) replaceWidgetAttribute(widgetId, 'name', name)
  // Friends may go back to a version in which it had no name of its own.
  const shownName = getWidgetDisplayTitle(widgetId)
  toolboxManager.updateToolBoxWidgetTitle(widgetId, shownName)
  renameWidgetReferences(widgetId, shownName, widget.type)
  dispatchEditorAction(setProjectModified(true))
  redraw(areas)
  dispatchEditorAction(updateDataWatchVariableProperty(widgetId, 'name', name))
  if (isEmitOT) sendWidgetProperty(widget, 'title', name)
}

/** Gives the name that the service has made of it. */
function renameInCloud(
  { type, attributes }: WidgetRecord,
  title: string,
): Promise<string> | undefined {
  const cloudDbId = attributes.cloudDbId as string
  const workId = getSavedWorkId()
  switch (type) {
    case WidgetType.CLOUD_STORAGE_WIDGET:
      return renameCloudStorageDict(cloudDbId, title, workId).then(() => title)
    case WidgetType.CLOUD_DB_WIDGET:
      return renameCloudDb(cloudDbId, title, workId).then((name) => name || title)
    default:
      return undefined
  }
}
