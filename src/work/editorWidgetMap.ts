// The widgets and pictures of the work that is open in the editor. The player leaves all of it empty.
// The records change in place.
import type { LocalDocumentItem } from './localDocuments.ts'
import type { ImageFileRecord, WidgetRecord } from './records.ts'
import { WidgetType } from './widgetTypes.ts'

export const editorWidgetMap = new Map<string, WidgetRecord>()

/** Widgets of a local file as they came, with the data in the cloud that they have lost since. */
export const loadedWidgetMap = new Map<string, WidgetRecord>()

export const editorImageFileList: ImageFileRecord[] = []

export const getWidgetById = (id: string): WidgetRecord | undefined => editorWidgetMap.get(id)

export const setWidgetById = (id: string, widget: WidgetRecord): void =>
  void editorWidgetMap.set(id, widget)

export const deleteWidgetById = (id: string): void => void editorWidgetMap.delete(id)

/** Takes the place of all widgets of the work before. */
export function loadEditorWidgetMap(widgets: Readonly<Record<string, WidgetRecord>>): void {
  editorWidgetMap.clear()
  for (const [id, widget] of Object.entries(widgets)) editorWidgetMap.set(id, widget)
}

export const getParentWidget = (id: string): WidgetRecord | undefined =>
  getWidgetById(getWidgetById(id)?.parentId ?? '')

export const getWidgetsByType = (type: string): WidgetRecord[] =>
  [...editorWidgetMap.values()].filter((widget) => widget.type === type)

export const getWidgetIdsByType = (type: string): string[] =>
  getWidgetsByType(type).map(({ id }) => id)

export const hasWidgetOfType = (type: string): boolean => getWidgetsByType(type).length > 0

/** Only for widgets that hold others. */
export function setChildWidgetIds(id: string, widgetIds: string[]): void {
  const widget = getWidgetById(id)
  if (widget?.widgetIds) widget.widgetIds = widgetIds
}

export function setWidgetTitle(id: string, title: string): void {
  const widget = getWidgetById(id)
  if (widget) widget.title = title
}

export function replaceWidgetAttribute(id: string, key: string, value: unknown): void {
  const widget = getWidgetById(id)
  if (widget) widget.attributes = { ...widget.attributes, [key]: value }
}

const STORAGE_TYPES: readonly string[] = [
  WidgetType.LOCAL_STORAGE_WIDGET,
  WidgetType.NEW_LOCAL_STORAGE_WIDGET,
  WidgetType.CLOUD_STORAGE_WIDGET,
]

/** What the widget's document begins with. */
export function getStorageWidgetFields(id: string): readonly LocalDocumentItem[] {
  const widget = getWidgetById(id)
  if (!widget || !STORAGE_TYPES.includes(widget.type)) return []
  return (widget.attributes.fields as LocalDocumentItem[] | undefined) ?? []
}

export const getCloudStorageWidgets = () => getWidgetsByType(WidgetType.CLOUD_STORAGE_WIDGET)
export const getCloudDbWidgets = () => getWidgetsByType(WidgetType.CLOUD_DB_WIDGET)
export const getCloudDictWidgets = () => getWidgetsByType(WidgetType.CLOUD_SPACE_DICT_WIDGET)

/** The dictionary in the cloud that the widget reaches. */
export const getCloudDictId = (id: string): unknown =>
  getAttribute(id, WidgetType.CLOUD_SPACE_DICT_WIDGET, 'cloudDictId')
export const getCloudTableId = (id: string): unknown =>
  getAttribute(id, WidgetType.CLOUD_SPACE_TABLE_WIDGET, 'cloudTableId')

function getAttribute(id: string, type: string, name: string): unknown {
  const widget = getWidgetById(id)
  return widget?.type === type ? widget.attributes[name] : null
}

/** Gives the widgets that have played it. */
export function clearAudioWidgetSound(soundId: string): WidgetRecord[] {
  const players = getWidgetsByType(WidgetType.AUDIO_WIDGET).filter(
    ({ attributes }) => attributes.fileId === soundId,
  )
  for (const { id } of players) replaceWidgetAttribute(id, 'fileId', '')
  return players
}
