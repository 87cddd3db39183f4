// What one does to widgets.
import { setProjectModified } from '#editor/store/actions/creators.ts'
import type { ProjectTasks } from '#editor/store/actions/taskActions.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'
import type { TaskHandlers } from '#editor/store/handlerTask.ts'
import { getWidgetById } from '#work/editorWidgetMap.ts'

import { createActorRecord, createBrushRecord, insertCanvasChild } from './canvasChildren.ts'
import { changeDataViewerTemplate, resetDataViewerBindings } from './dataViewers.ts'
import { deleteProjectWidget } from './deleteWidget.ts'
import { loadMyExtensionWidgets, registerExtensionWidget } from './extensionWidgets.ts'
import { insertProjectWidget } from './insertWidget.ts'
import { pasteWidgets } from './pasteWidgets.ts'
import { renameWidget } from './renameWidget.ts'
import {
  redraw,
  sendWidgetProperty,
  updateWidgetAttribute,
  updateWidgetProperty,
} from './widgetProperties.ts'

/**
 * Ties task names to the functions that carry them out; apart from the task for child ids, the
 * entries just hand on the payload or parts of it. `satisfies` checks names and payloads against
 * ProjectTasks while keeping the exact set of keys, and Partial lets tasks be left out.
 */
export const widgetHandlers = {
  ASYNC_INSERT_PROJECT_WIDGET: ({ payload }) => insertProjectWidget(payload),
  // Brushes and actors share one way of being inserted. Only the function that makes the record
  // differs.
  ASYNC_INSERT_BRUSH_WIDGET: ({ payload: { widgetId, position } }) =>
    insertCanvasChild(createBrushRecord, widgetId, position),
  ASYNC_INSERT_ACTOR_WIDGET: ({ payload: { widgetId, position } }) =>
    insertCanvasChild(createActorRecord, widgetId, position),
  ASYNC_COPY_WIDGET_TO_SCREEN: ({ payload }) => pasteWidgets(payload),
  ASYNC_DELETE_PROJECT_WIDGET: ({ payload }) => deleteProjectWidget(payload),

  ASYNC_UPDATE_PROJECT_WIDGET_COMMON_ATTRIBUTE: ({ payload }) => updateWidgetProperty(payload),
  ASYNC_UPDATE_PROJECT_WIDGET_ATTRIBUTE: ({ payload }) => updateWidgetAttribute(payload),
  ASYNC_UPDATE_PROJECT_WIDGET_TITLE: ({ payload }) => renameWidget(payload),
  // Replaces the whole list of child ids, so the caller passes the complete list in its final
  // order, not just the ids that are new. An unknown widget ends it before anything is marked,
  // drawn or sent.
  ASYNC_UPDATE_PROJECT_WIDGET_IDS({ payload: { widgetId, widgetIds, isEmitOT = true } }) {
    const widget = getWidgetById(widgetId)
    if (!widget) return
    // A copy, so that a later change to the caller's array doesn't reach the record. The record
    // itself is changed in place, and the dispatches below announce it.
    widget.widgetIds = [...widgetIds]
    dispatchEditorAction(setProjectModified(true))
    redraw({ shouldUpdatePreviewArea: true, shouldUpdateEditArea: true })
    // With isEmitOT false the change stays in this editor; left out, it counts as true.
    if (isEmitOT) sendWidgetProperty(widget, 'widgetIds', widgetIds)
  },
  ASYNC_CHANGE_DATA_VIEWER_TEMPLATE: ({ payload }) => changeDataViewerTemplate(payload),
  ASYNC_RESET_DATA_VIEWER_BINDINGS: ({ payload }) => resetDataViewerBindings(payload),

  ASYNC_REGISTER_EXTENSION_WIDGET: ({ payload }) => registerExtensionWidget(payload.widgetType),
  ASYNC_INITIAL_MY_EXTENSION_WIDGETS: () => loadMyExtensionWidgets(),
} satisfies Partial<TaskHandlers<ProjectTasks>>
