import { deepCopy } from '#base/deepValues.ts'
import { generateId } from '#base/ids.ts'
import { getWidgetById, setWidgetById } from '#work/editorWidgetMap.ts'
import { isListViewer, type TemplateSlotMap } from '#work/listViewerTemplates.ts'
import type { WidgetRecord } from '#work/records.ts'
import { WidgetType } from '#work/widgetTypes.ts'

/**
 * Copies a widget with all that it holds. Each new id takes the old one's place in the list, that of the
 * new screen. Children are copied with their parent: alone they give nothing.
 */
export function cloneScreenWidget(
  id: string,
  screenWidgetIds: string[],
  parentId?: string,
): WidgetRecord | undefined {
  const source = getWidgetById(id)
  if (!source) {
    console.error('cloneScreenWidget get widget error')
    return undefined
  }
  if (source.parentId && !parentId) return undefined
  const widget = { ...deepCopy(source), id: generateId(source.type) }
  if (parentId) widget.parentId = parentId
  const index = screenWidgetIds.indexOf(id)
  if (index < 0) console.error('copy screen error')
  else screenWidgetIds[index] = widget.id

  const cloneChild = (childId: string) => cloneScreenWidget(childId, screenWidgetIds, widget.id)
  if (widget.type === WidgetType.CANVAS_WIDGET) {
    widget.widgetIds = (source.widgetIds ?? []).flatMap((childId) => cloneChild(childId)?.id ?? [])
  }
  if (isListViewer(widget)) {
    const slots = Object.values((widget.attributes.templateSlotMap ?? {}) as TemplateSlotMap)
    widget.widgetIds = slots.flatMap((slot) => {
      const child = cloneChild(slot.widgetId)
      if (child) slot.widgetId = child.id
      return child?.id ?? []
    })
  }
  setWidgetById(widget.id, widget)
  return widget
}
