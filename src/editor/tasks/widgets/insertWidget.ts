/*
 * Takes a new widget from its type to its place in the project. The record is built and checked,
 * then given its start values, which may mean waiting for a service, and only after that is it
 * stored, sent to co-editors and reported. Until it is stored, giving up leaves no record of the
 * widget itself behind.
 */
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import { projectOpenings } from '#editor/project/projectTurns.ts'
import {
  asyncSelectProjectWidget,
  setProjectModified,
  showCommonToastInfo,
} from '#editor/store/actions/creators.ts'
import type { ProjectTasks } from '#editor/store/actions/taskActions.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { getEditorMessage } from '#editor/store/getEditorMessage.ts'
import { selectIsAuthor, selectScreenById } from '#editor/store/selectors.ts'
import { getComponent } from '#work/componentRegistry.ts'
import { getCloudStorageWidgets } from '#work/editorWidgetMap.ts'
import type { WidgetRecord } from '#work/records.ts'
import { WidgetType } from '#work/widgetTypes.ts'

import { reportAddedWidget, showWidgetAddedToast } from './addedWidgets.ts'
import { createWidgetRecord } from './createWidgetRecord.ts'
import { setStartValues } from './startValues.ts'
import { storeWidgetRecord } from './storeWidgetRecord.ts'

/** Gives the new widget, or nothing when there can't be one. */
export async function insertProjectWidget({
  widgetType,
  position = { x: 0, y: 0 },
  size,
  screenId,
  attributes = {},
  setBlockValue,
}: ProjectTasks['ASYNC_INSERT_PROJECT_WIDGET']): Promise<WidgetRecord | undefined> {
  const widget = createWidgetRecord(widgetType, position, screenId)
  // A function rather than a value, because the answer can change: it is asked once before the
  // start values and again after them, when the screen may have been deleted.
  const hasPlace = () => widget?.isGlobalWidget || isScreen(screenId)
  if (!widget || !hasPlace()) {
    console.error('Can not create widget')
    return undefined
  }
  // Comes before the start values, so that a refused storage widget doesn't create a dictionary in
  // the cloud.
  if (!checkWidgetCreation(widget)) return undefined
  if (size) widget.size = size
  // Has to begin before the wait, so that it notices a project opened during it.
  const isProjectGone = projectOpenings.follow()
  const start = setStartValues(widget, attributes, screenId)
  // A plain boolean isn't awaited, so a widget that needs no service is stored within the same
  // turn as the call.
  const isReady = typeof start === 'boolean' ? start : await start
  if (!isReady || isProjectGone() || !hasPlace()) return undefined

  // Stored first, because the steps below hand on the widget's id and expect a record behind it.
  storeWidgetRecord(widget, screenId)
  setBlockValue?.(widget.id)
  tellCoEditors(widget, screenId)
  dispatchEditorAction(setProjectModified(true))
  // A database widget is added without a toast and without being selected, but it is still
  // reported.
  if (widgetType !== WidgetType.DATABASE_WIDGET) {
    showWidgetAddedToast(widget)
    dispatchEditorAction(asyncSelectProjectWidget(widget.id))
  }
  reportAddedWidget(screenId, widget)
  return widget
}

const isScreen = (screenId = '') => Boolean(selectScreenById(editorStore.getState(), screenId))

export const MAX_CLOUD_STORAGES = 10

/** Tells the user why there can't be another one. */
function checkWidgetCreation({ type }: WidgetRecord): boolean {
  if (type !== WidgetType.CLOUD_STORAGE_WIDGET) return true
  // The new widget isn't stored yet and doesn't count: with 9 there a tenth is allowed, with 10
  // there the next is refused. A full project is the reason given even to somebody who isn't the
  // author.
  const isFull = getCloudStorageWidgets().length >= MAX_CLOUD_STORAGES
  if (!isFull && selectIsAuthor(editorStore.getState())) return true
  const reason = isFull ? 'cloudDbCountOverflowTitle' : 'notHavePermissionToAddCloudDb'
  dispatchEditorAction(showCommonToastInfo({ type: 'error', message: getEditorMessage(reason) }))
  return false
}

function tellCoEditors(widget: WidgetRecord, screenId: string | undefined): void {
  if (widget.isGlobalWidget) oTHelper.globalWidget?.clientOp.add(widget)
  else if (screenId) {
    const operations = oTHelper.widget?.clientOp
    if (getComponent(widget.type)?.isInvisibleWidget) {
      operations?.addInvisibleWidgetOp(screenId, widget)
    } else operations?.addWidgetOp(screenId, widget)
  }
}
