// What changes the slots of list viewers.
import { clearListViewerSlotFields } from '#editor/blocklang/references/refreshers.ts'
import {
  asyncDeleteProjectWidget,
  asyncUpdateProjectWidgetCommonAttribute,
} from '#editor/store/actions/creators.ts'
import type { ProjectTasks } from '#editor/store/actions/taskActions.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'
import { getWidgetById } from '#work/editorWidgetMap.ts'
import { isListViewer, type TemplateSlotMap } from '#work/listViewerTemplates.ts'

import { getCurrentScreen } from '../screens/currentScreen.ts'
import { canCreateSlots, createListViewerSlots, unbindSlots } from './listViewerSlots.ts'

/** The template's type stays: the caller sets that. */
export function changeDataViewerTemplate({
  widgetId,
  templateType,
  onSuccess,
}: ProjectTasks['ASYNC_CHANGE_DATA_VIEWER_TEMPLATE']): void {
  const viewer = getWidgetById(widgetId)
  const screen = getCurrentScreen()
  // All of this is checked before the first deletion, so a template whose slots can't be created
  // leaves the viewer with its old ones.
  if (!viewer || !screen || !isListViewer(viewer) || !canCreateSlots(templateType)) return
  for (const childId of viewer.widgetIds ?? []) {
    dispatchEditorAction(asyncDeleteProjectWidget(childId, screen.id))
  }
  clearListViewerSlotFields(widgetId)
  // The new slot widgets are stored by this call; what remains is to write its two results,
  // `widgetIds` and `templateSlotMap`, to the viewer. The new id list replaces the one that named
  // the deleted children.
  const slots = createListViewerSlots(screen.id, widgetId, templateType)
  for (const [key, value] of Object.entries(slots ?? {})) changeQuietly(widgetId, key, value)
  onSuccess?.()
}

/** The table has lost these columns. */
export function resetDataViewerBindings({
  gridId,
  deleteColumnIdList,
}: ProjectTasks['ASYNC_RESET_DATA_VIEWER_BINDINGS']): void {
  for (const id of getCurrentScreen()?.widgetIds ?? []) {
    const viewer = getWidgetById(id)
    // Only viewers that show this very table are concerned, since the column ids are compared
    // without their table.
    if (!viewer || !isListViewer(viewer) || viewer.attributes.dataSource !== gridId) continue
    const slots = (viewer.attributes.templateSlotMap ?? {}) as TemplateSlotMap
    const isGone = (columnId: string) => deleteColumnIdList.includes(columnId)
    // A viewer that shows none of the lost columns gets no update. With slots bound to 'a' and 'b'
    // and 'b' deleted, the map is rewritten: the second slot loses its binding, the first keeps
    // 'a'.
    if (Object.values(slots).some(({ dataBindings }) => isGone(dataBindings))) {
      changeQuietly(id, 'templateSlotMap', unbindSlots(slots, isGone))
    }
  }
}

/** The caller redraws. */
const changeQuietly = (widgetId: string, key: string, value: unknown) =>
  dispatchEditorAction(asyncUpdateProjectWidgetCommonAttribute(widgetId, key, value, false, false))
