/*
 * Completes a new record in place with what fixed defaults can't hold: the current time, table
 * data, slots or something from the cloud. The answer is true or false at once, or a promise of it
 * where a service is involved, and the caller stores the widget only on true. The given attributes
 * are used only for the table and the cloud database types; the others ignore them.
 */
import { isSavedProjectId } from '#editor/project/isSavedProjectId.ts'
import { openSignInDialog, showCommonToastInfo } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { getEditorMessage } from '#editor/store/getEditorMessage.ts'
import { selectProjectId, selectUserInfo } from '#editor/store/selectors.ts'
import { createDefaultGridData } from '#editor/store/widgets/createDefaultGridData.ts'
import { createCloudDb } from '#services/cloudDbAdministration.ts'
import type { GridRecord, WidgetAttributes, WidgetRecord } from '#work/records.ts'
import { WidgetType } from '#work/widgetTypes.ts'

import { createListViewerSlots } from './listViewerSlots.ts'
import { createWidgetCloudDict } from './storageWidgets.ts'

/** Gives a new widget what its type needs beside the defaults. Without that, false, there is no widget. */
export function setStartValues(
  widget: WidgetRecord,
  given: Readonly<WidgetAttributes>,
  screenId?: string,
): boolean | Promise<boolean> {
  const { type, attributes } = widget
  switch (type) {
    case WidgetType.DATE_PICKER_WIDGET:
    case WidgetType.TIME_PICKER_WIDGET:
      attributes.timeStamp = Date.now()
      return true
    case WidgetType.TABLE_DATA_WIDGET:
      attributes.db = createDefaultGridData()
      return true
    case WidgetType.DATABASE_WIDGET:
      takeTable(widget, given)
      return true
    case WidgetType.LIST_VIEWER_WIDGET:
    case WidgetType.NEW_LIST_VIEWER_WIDGET:
      return fillListViewer(widget, screenId)
    case WidgetType.CLOUD_STORAGE_WIDGET:
      // For a guest this is false at once, so neither a promise nor a call to the service comes
      // about.
      return isSignedIn() && bindNewDictionary(widget)
    case WidgetType.CLOUD_DB_WIDGET:
      return isSignedIn() && bindDatabase(widget, given)
    default:
      return true
  }
}

function takeTable(widget: WidgetRecord, { name, header, data }: Readonly<WidgetAttributes>): void {
  if (typeof name === 'string') widget.title = name
  const db = widget.attributes.db as GridRecord
  // What is given replaces the default header or data, each on its own: with only a header given,
  // the default data stay.
  widget.attributes.db = { ...db, ...(header ? { header } : {}), ...(data ? { data } : {}) }
}

function fillListViewer(widget: WidgetRecord, screenId = ''): boolean {
  const { attributes, id } = widget
  // The slots name this widget as their parent and are stored here, before the viewer's own record
  // is.
  const slots = createListViewerSlots(screenId, id, attributes.templateType as string)
  // The slot types are checked before any is created, so no slot is left behind on this path.
  if (!slots) return false
  widget.widgetIds = slots.widgetIds
  attributes.templateSlotMap = slots.templateSlotMap
  return true
}

function isSignedIn(): boolean {
  const isThere = Boolean(selectUserInfo(editorStore.getState()))
  // The insertion still ends with false; it doesn't wait for the dialog.
  if (!isThere) dispatchEditorAction(openSignInDialog())
  return isThere
}

async function bindNewDictionary(widget: WidgetRecord): Promise<true> {
  // The dictionary is created under the title that the record already has. If that fails, the
  // rejection passes to the caller and the widget isn't stored.
  widget.attributes.cloudDbId = await createWidgetCloudDict(widget)
  return true
}

const NO_DATABASE = '_EMPTY_CLOUD_DB_ID_'
const DATABASE_KEYS = ['cloudDbId', 'name', 'columns', 'primaryKey']

async function bindDatabase(
  widget: WidgetRecord,
  given: Readonly<WidgetAttributes>,
): Promise<boolean> {
  const { attributes } = widget
  // Only these four keys are taken over, and a key that isn't given leaves the default alone.
  for (const key of DATABASE_KEYS) if (key in given) attributes[key] = given[key]
  // This marker asks for a new database. Any other id binds the widget to one that exists, without
  // a call to the service.
  if (attributes.cloudDbId === NO_DATABASE) {
    const projectId = selectProjectId(editorStore.getState())
    // A project that isn't saved has no id to link the database to, so an empty one is sent.
    const workId = isSavedProjectId(projectId) ? projectId : ''
    const { id, name } = await createCloudDb(getEditorMessage('cloudDb.defaultName'), workId)
    if (!id) {
      const message = getEditorMessage('cloudDBWidget.generateError')
      dispatchEditorAction(showCommonToastInfo({ type: 'error', message }))
      return false
    }
    // The name comes from the service's answer and replaces one that was given.
    Object.assign(attributes, { cloudDbId: id, name })
  }
  // Whether new or existing, the database gives the widget its title, in place of the unique one
  // from `createWidgetRecord`.
  widget.title = attributes.name as string
  return true
}
