// Changes what a widget is like, and all that shows it elsewhere.
import { hasOwn } from '#base/values.ts'
import { makeContentTitle, setContentTitle } from '#editor/blocklang/references/contentTitles.ts'
import {
  renameDocKeyFields,
  renameTableDataColumnFields,
} from '#editor/blocklang/references/refreshers.ts'
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import {
  asyncUpdateProjectWidgetAttribute,
  setProjectModified,
  updateDataWatchVariableProperty,
  updateEditArea,
  updatePreviewArea,
} from '#editor/store/actions/creators.ts'
import type { ProjectTasks } from '#editor/store/actions/taskActions.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { selectProjectId, selectScreenOfWidget } from '#editor/store/selectors.ts'
import { gridDataStore } from '#services/gridStore.ts'
import { getWidgetById, replaceWidgetAttribute } from '#work/editorWidgetMap.ts'
import { getLocalDocumentObject, type LocalDocumentItem } from '#work/localDocuments.ts'
import { type GridRecord, WIDGET_RECORD_KEYS, type WidgetRecord } from '#work/records.ts'
import { WidgetType } from '#work/widgetTypes.ts'

type Request<Type extends keyof ProjectTasks> = ProjectTasks[Type]

/**
 * Changes one property, either on the record itself or among its attributes, then redraws. Keys of
 * the record are written here in place; the others go on as an attribute task. A widget that is
 * unknown or has no type is passed over silently.
 */
export function updateWidgetProperty({
  widgetId,
  key,
  value,
  shouldUpdatePreviewArea = true,
  shouldUpdateEditArea = true,
  isEmitOT = true,
  isBasePropertyPriority = true,
}: Request<'ASYNC_UPDATE_PROJECT_WIDGET_COMMON_ATTRIBUTE'>): void {
  const widget = getWidgetById(widgetId)
  if (!widget?.type) return
  // With isBasePropertyPriority false even a key such as 'size' goes to the attributes, which
  // matters when both places use the same name.
  const isOnRecord = isBasePropertyPriority && isRecordKey(widget, key)
  // A width of 200 given for a size of 100 by 50 makes 200 by 50. The merged value is also what
  // gets sent, so the receiving side needn't know the old one.
  const newValue = isOnRecord && MERGED_KEYS.includes(key) ? merge(widget, key, value) : value
  if (isEmitOT) sendWidgetProperty(widget, key, newValue, isBasePropertyPriority)
  if (isOnRecord) {
    dispatchEditorAction(setProjectModified(true))
    Object.assign(widget, { [key]: newValue })
  } else {
    // Only a warning: the attribute is still written.
    if (!hasOwn(widget.attributes, key)) console.warn(`This property ${key} maybe is invalid`)
    dispatchEditorAction(asyncUpdateProjectWidgetAttribute(widgetId, key, value))
  }
  redraw({ shouldUpdatePreviewArea, shouldUpdateEditArea })
}

/** Only the given parts of these change. */
const MERGED_KEYS = ['size', 'position']

/**
 * The empty object comes first so that the old size or position isn't changed itself. If there is
 * none yet, the given parts are all there is.
 */
const merge = (widget: WidgetRecord, key: string, value: unknown) =>
  Object.assign({}, widget[key as 'size' | 'position'], value)

/** A canvas has no list of children before the first one comes. */
const isRecordKey = (widget: WidgetRecord, key: string) =>
  hasOwn(widget, key) || [...WIDGET_RECORD_KEYS, 'widgetIds'].includes(key)

/**
 * Sends one changed property to the coediting client, and does nothing if that client isn't there.
 * It doesn't touch the record, so callers have to write the value themselves.
 */
export function sendWidgetProperty(
  widget: WidgetRecord,
  key: string,
  value: unknown,
  isBasePropertyPriority?: boolean,
): void {
  const property = [widget.id, key, value, isBasePropertyPriority] as const
  // The operation for a global widget carries no screen id; the one below needs it as its first
  // argument.
  if (widget.isGlobalWidget) {
    oTHelper.globalWidget?.clientOp.replaceWidgetAttributeOp(...property)
    return
  }
  const screen = selectScreenOfWidget(editorStore.getState(), widget.id)
  // A widget that is on no screen sends nothing.
  if (screen) oTHelper.widget?.clientOp.replaceWidgetAttributeOp(screen.id, ...property)
}

/**
 * Here both flags are false unless given, unlike in updateWidgetProperty, where they are true. An
 * empty object therefore redraws nothing.
 */
export function redraw({
  shouldUpdatePreviewArea = false,
  shouldUpdateEditArea = false,
}: {
  shouldUpdatePreviewArea?: boolean
  shouldUpdateEditArea?: boolean
}): void {
  if (shouldUpdatePreviewArea) dispatchEditorAction(updatePreviewArea())
  if (shouldUpdateEditArea) dispatchEditorAction(updateEditArea())
}

/**
 * Writes an attribute and brings along what depends on it: the watched value, the names of fields
 * and columns, and the content title. It neither sends nor redraws; updateWidgetProperty does both
 * around its own dispatch, so a direct caller has to see to them.
 */
export function updateWidgetAttribute({
  widgetId,
  key,
  value,
}: Request<'ASYNC_UPDATE_PROJECT_WIDGET_ATTRIBUTE'>): void {
  replaceWidgetAttribute(widgetId, key, value)
  refreshDataWatch(widgetId, key, value)
  dispatchEditorAction(setProjectModified(true))
  // Looked up after the replacement, so that the steps below work with the record as it now
  // stands.
  const widget = getWidgetById(widgetId)
  if (!widget) return
  if (widget.type === WidgetType.NEW_LOCAL_STORAGE_WIDGET && key === 'fields') {
    renameDocKeyFields(widgetId, value as LocalDocumentItem[])
  }
  if (widget.type === WidgetType.TABLE_DATA_WIDGET && key === 'db') {
    renameTableDataColumnFields(widgetId, value as GridRecord)
  }
  setContentTitle(widget, makeContentTitle(widget, key, value))
}

/** A value that programs have stored on this device is newer than the one with which the work begins. */
function refreshDataWatch(widgetId: string, key: string, value: unknown): void {
  // Only a stored null or undefined gives way to the new value. A stored 0, false or empty list is
  // shown as it is.
  const show = (stored: unknown) =>
    void dispatchEditorAction(updateDataWatchVariableProperty(widgetId, 'value', stored ?? value))
  // The type is recognised by its name within the id, so no record is needed.
  if (widgetId.includes(WidgetType.TABLE_DATA_WIDGET) && key === 'db') {
    // The answer comes after updateWidgetAttribute has returned. If reading fails, the error is
    // logged and the watched value stays as it was.
    gridDataStore.get(widgetId).then(show, console.error)
  }
  if (widgetId.includes(WidgetType.LOCAL_STORAGE_WIDGET) && key === 'fields') {
    show(getLocalDocumentObject(selectProjectId(editorStore.getState()), widgetId))
  }
}
