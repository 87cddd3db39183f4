import type { WidgetRecord } from './records.ts'

/** The widgets of the work that is open in the editor. The player leaves it empty. */
export const editorWidgetMap = new Map<string, WidgetRecord>()

export const getWidgetById = (id: string): WidgetRecord | undefined => editorWidgetMap.get(id)

export const hasWidgetOfType = (type: string): boolean =>
  [...editorWidgetMap.values()].some((widget) => widget.type === type)
