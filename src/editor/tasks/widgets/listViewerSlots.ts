// A list viewer shows each row of its table in widgets of its own, its slots.
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import { getEditorMessage } from '#editor/store/getEditorMessage.ts'
import { getComponent } from '#work/componentRegistry.ts'
import {
  LIST_VIEWER_TEMPLATE_SLOTS,
  type TemplateSlot,
  type TemplateSlotMap,
} from '#work/listViewerTemplates.ts'
import { WidgetType } from '#work/widgetTypes.ts'

import { createWidgetRecord } from './createWidgetRecord.ts'
import { storeWidgetRecord } from './storeWidgetRecord.ts'

interface Slots {
  widgetIds: string[]
  templateSlotMap: TemplateSlotMap
}

/** Whether the editor offers the types of all the template's slots. The console tells when it doesn't. */
export function canCreateSlots(templateType: string): boolean {
  const slots = findSlots(templateType)
  const canCreate = slots?.every(([, { widgetType }]) => getComponent(widgetType)) ?? false
  if (!canCreate) console.error('can not create widget')
  return canCreate
}

/** All slots of the template, or none. */
export function createListViewerSlots(
  screenId: string,
  listViewerId: string,
  templateType: string,
): Slots | undefined {
  if (!canCreateSlots(templateType)) return undefined
  const slots = findSlots(templateType)!.map(([name, slot]): [string, TemplateSlot] => {
    const widget = createWidgetRecord(slot.widgetType, { x: 0, y: 0 }, screenId)!
    const label = getEditorMessage(slot.titleMessageId)
    const text = slot.widgetType === WidgetType.TEXT_WIDGET && {
      content: getEditorMessage(slot.contentMessageId ?? ''),
      textAlign: 'left',
    }
    widget.parentId = listViewerId
    widget.title = label
    widget.attributes = { ...widget.attributes, ...slot.attributes, ...text }
    storeWidgetRecord(widget, screenId)
    oTHelper.widget?.clientOp.addWidgetOp(screenId, widget)
    return [name, { label, widgetId: widget.id, dataBindings: '' }]
  })
  return {
    widgetIds: slots.map(([, { widgetId }]) => widgetId),
    templateSlotMap: Object.fromEntries(slots),
  }
}

function findSlots(templateType: string) {
  const slots = Object.entries(LIST_VIEWER_TEMPLATE_SLOTS).find(([type]) => type === templateType)
  return slots && Object.entries(slots[1])
}

/** The slots that showed one of the columns show none of them any more. */
export const unbindSlots = (
  slots: TemplateSlotMap = {},
  isGone: (columnId: string) => boolean = () => true,
): TemplateSlotMap =>
  Object.fromEntries(
    Object.entries(slots).map(([name, slot]) => [
      name,
      isGone(slot.dataBindings) ? { ...slot, dataBindings: '' } : slot,
    ]),
  )
