import type { WidgetRecord } from './records.ts'

/** The widgets of the work that is open in the editor. The player leaves it empty. */
export const editorWidgetMap = new Map<string, WidgetRecord>()

export const getWidgetById = (id: string): WidgetRecord | undefined => editorWidgetMap.get(id)

export const getParentWidget = (id: string): WidgetRecord | undefined =>
  getWidgetById(getWidgetById(id)?.parentId ?? '')

export const hasWidgetOfType = (type: string): boolean =>
  [...editorWidgetMap.values()].some((widget) => widget.type === type)

/** The dictionary in the cloud that the widget reaches. */
export const getCloudDictId = (id: string): unknown =>
  getAttribute(id, 'CLOUD_SPACE_DICT_WIDGET', 'cloudDictId')
export const getCloudTableId = (id: string): unknown =>
  getAttribute(id, 'CLOUD_SPACE_TABLE_WIDGET', 'cloudTableId')

function getAttribute(id: string, type: string, name: string): unknown {
  const widget = getWidgetById(id)
  return widget?.type === type ? widget.attributes[name] : undefined
}
