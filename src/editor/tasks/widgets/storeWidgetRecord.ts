/*
 * Puts a fresh widget record in the editor's widget map, then dispatches the actions that list its
 * id under the project or a screen and watch its data. The map is filled first, so whatever reacts
 * to those actions can already look the widget up by id.
 */
import {
  addDataWatchVariable,
  addProjectGlobalWidget,
  addProjectWidget,
} from '#editor/store/actions/creators.ts'
import { createWidgetEntry } from '#editor/store/dataWatch/initDataWatch.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'
import { getComponent } from '#work/componentRegistry.ts'
import { setWidgetById } from '#work/editorWidgetMap.ts'
import type { WidgetRecord } from '#work/records.ts'

/** Makes a new widget part of the project: of the whole, or of the screen. */
export function storeWidgetRecord(widget: WidgetRecord, screenId?: string): void {
  const component = getComponent(widget.type)
  // A type without a registered component leaves both map and store as they were.
  if (!component) return
  const { id, isGlobalWidget } = widget
  setWidgetById(id, widget)
  if (isGlobalWidget) dispatchEditorAction(addProjectGlobalWidget(id))
  else if (screenId) {
    dispatchEditorAction(addProjectWidget(screenId, id, component.isInvisibleWidget))
  }
  // Not every widget yields an entry to watch.
  const watched = createWidgetEntry(widget)
  if (watched) dispatchEditorAction(addDataWatchVariable(watched))
}
