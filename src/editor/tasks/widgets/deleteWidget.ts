/*
 * Removes a widget from the widget map, the store and the blocks that name it, both for the user's
 * own deletions and for those that arrive from co-editors. `isEmitOT` tells them apart: only an
 * own deletion is checked for permission, removes what the cloud holds and is sent to the others.
 * The cloud comes first and may take time; the local steps then run without a pause, by one path
 * for global widgets and another for those on a screen. A deleted table finally loses its bindings
 * in the list viewers.
 */
import { refreshActorFields } from '#editor/blocklang/references/actorFields.ts'
import { clearFieldReferences } from '#editor/blocklang/references/refreshers.ts'
import { toolboxManager } from '#editor/blocklang/toolbox/toolboxManager.ts'
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import { isSavedProjectId } from '#editor/project/isSavedProjectId.ts'
import {
  asyncDeleteProjectWidget,
  asyncUpdateProjectWidgetCommonAttribute,
  deleteDataWatchVariable,
  removeProjectGlobalWidget,
  removeProjectWidget,
  setProjectModified,
  showCommonToastInfo,
  updatePreviewArea,
} from '#editor/store/actions/creators.ts'
import type { ProjectTasks } from '#editor/store/actions/taskActions.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { getEditorMessage } from '#editor/store/getEditorMessage.ts'
import {
  selectIsAuthor,
  selectProjectId,
  selectProjectSelectedWidgetId,
  selectScreenById,
} from '#editor/store/selectors.ts'
import { deleteCloudStorageDict } from '#editor/tasks/backend/storageDictionaries.ts'
import { removeCloudDbReference } from '#services/cloudDbAdministration.ts'
import {
  deleteWidgetById,
  editorWidgetMap,
  getParentWidget,
  getWidgetById,
} from '#work/editorWidgetMap.ts'
import { isListViewer, type TemplateSlotMap } from '#work/listViewerTemplates.ts'
import type { WidgetRecord } from '#work/records.ts'
import { CANVAS_CHILD_TYPES, WidgetType } from '#work/widgetTypes.ts'

import { unbindSlots } from './listViewerSlots.ts'
import { clearStorageWidgetDocuments } from './storageWidgets.ts'

export async function deleteProjectWidget({
  widgetId,
  screenId,
  isEmitOT = true,
}: ProjectTasks['ASYNC_DELETE_PROJECT_WIDGET']): Promise<void> {
  const widget = getWidgetById(widgetId)
  if (!widget || (isEmitOT && !checkWidgetDeletion(widget))) return
  // What a co-editor deletes has left the cloud already.
  const leaving = isEmitOT && leaveCloud(widget)
  if (leaving) {
    await leaving
    // Somebody else has deleted it meanwhile, or another project is open.
    if (getWidgetById(widgetId) !== widget) return
  }
  // A selected widget hands the toolbox selection to its screen before its record goes.
  if (screenId && selectProjectSelectedWidgetId(editorStore.getState()) === widgetId) {
    toolboxManager.setSelectedItemByWidgetId(screenId)
  }
  // A global widget takes the first path even when a screen id is given.
  if (widget.isGlobalWidget) deleteGlobalWidget(widget, isEmitOT)
  else if (screenId) deleteScreenWidget(widget, screenId, isEmitOT)
  if (widget.type === WidgetType.TABLE_DATA_WIDGET) unbindListViewers(widgetId)
  dispatchEditorAction(setProjectModified(true))
}

/** Others may use the author's data, but not delete them. */
function checkWidgetDeletion({ type }: WidgetRecord): boolean {
  if (type !== WidgetType.CLOUD_STORAGE_WIDGET || selectIsAuthor(editorStore.getState()))
    return true
  const message = getEditorMessage('notHavePermissionToDeleteCloudDb')
  dispatchEditorAction(showCommonToastInfo({ type: 'error', message }))
  return false
}

/** When the service refuses, the widget stays. */
function leaveCloud({ type, attributes }: WidgetRecord): Promise<unknown> | undefined {
  const cloudDbId = attributes.cloudDbId as string
  // The two cloud types differ: a storage widget takes its dictionary with it, while a database
  // loses only its reference to this project.
  if (type === WidgetType.CLOUD_STORAGE_WIDGET) return deleteCloudStorageDict(cloudDbId)
  const projectId = selectProjectId(editorStore.getState())
  // An unsaved project has no reference that could be removed, so nothing is asked of the service.
  if (type !== WidgetType.CLOUD_DB_WIDGET || !isSavedProjectId(projectId)) return undefined
  return removeCloudDbReference(cloudDbId, projectId)
}

function deleteGlobalWidget({ id, type }: WidgetRecord, isEmitOT: boolean): void {
  // This looks up the widget's fields by its id, so it has to come before the record is deleted
  // from the map.
  if (type === WidgetType.LOCAL_STORAGE_WIDGET) clearStorageWidgetDocuments(id)
  deleteWidgetById(id)
  clearFieldReferences(type, id)
  dispatchEditorAction(removeProjectGlobalWidget(id))
  dispatchEditorAction(deleteDataWatchVariable(id))
  if (isEmitOT) oTHelper.globalWidget?.clientOp.del(id)
}

function deleteScreenWidget(widget: WidgetRecord, screenId: string, isEmitOT: boolean): void {
  const { id, type, widgetIds = [] } = widget
  for (const childId of widgetIds) {
    dispatchEditorAction(asyncDeleteProjectWidget(childId, screenId, false))
  }
  // The parent is found through the child's id, so the canvas must let go of it while its record
  // still exists.
  if (CANVAS_CHILD_TYPES.includes(type)) leaveCanvas(widget, screenId, isEmitOT)

  // Many types can't be asked whether they are invisible.
  const screen = selectScreenById(editorStore.getState(), screenId)
  // Read before the store removes the id from the screen's lists; afterwards the answer would be
  // false for every widget. Both the store action and the choice of the operation depend on it.
  const isInvisible = screen?.invisibleWidgetIds.includes(id) ?? false
  deleteWidgetById(id)
  dispatchEditorAction(removeProjectWidget(screenId, id, isInvisible))
  dispatchEditorAction(deleteDataWatchVariable(id))
  if (isEmitOT && isInvisible) oTHelper.widget?.clientOp.deleteInvisibleWidgetOp(screenId, id)
  else if (isEmitOT) oTHelper.widget?.clientOp.deleteWidgetOp(screenId, id)
  clearFieldReferences(type, id)
  if (ACTOR_FIELD_TYPES.includes(type)) refreshActorFields()
}

/** Blocks also name these in other fields than a widget's own. */
const ACTOR_FIELD_TYPES: readonly string[] = [WidgetType.CANVAS_WIDGET, ...CANVAS_CHILD_TYPES]

function leaveCanvas({ id }: WidgetRecord, screenId: string, isEmitOT: boolean): void {
  const canvas = getParentWidget(id)
  if (!canvas) return
  // A new array instead of a removal in place: when the canvas itself is being deleted,
  // `deleteScreenWidget` may still be looping over the old one. With 'a' and 'b' in it, taking out
  // 'a' in place would move 'b' to the front, and the loop would end without reaching it.
  const widgetIds = (canvas.widgetIds ?? []).filter((childId) => childId !== id)
  canvas.widgetIds = widgetIds
  if (!isEmitOT) return
  oTHelper.widget?.clientOp.replaceWidgetAttributeOp(screenId, canvas.id, 'widgetIds', widgetIds)
}

/** A co-editor who has deleted the table may not know of all that show it. */
function unbindListViewers(gridId: string): void {
  // Goes through the whole map, not only the current screen, since viewers elsewhere can show the
  // table too.
  for (const { id, attributes, ...widget } of editorWidgetMap.values()) {
    if (!isListViewer(widget) || attributes.dataSource !== gridId) continue
    // Without a second argument `unbindSlots` treats every column as gone, so all slots lose their
    // bindings.
    const slots = unbindSlots(attributes.templateSlotMap as TemplateSlotMap | undefined)
    for (const [key, value] of Object.entries({ dataSource: '', templateSlotMap: slots })) {
      dispatchEditorAction(asyncUpdateProjectWidgetCommonAttribute(id, key, value, false, false))
    }
  }
  // One update of the preview after the loop serves all viewers, however many attributes were
  // changed.
  dispatchEditorAction(updatePreviewArea())
}
