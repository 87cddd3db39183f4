import type { ReactNode } from 'react'

import { valueToText } from '#base/values.ts'
import { runtimeLog } from '#player/core/runtimeLog.ts'
import { hasImageResource } from '#player/runtime/resources.ts'
import type { WidgetAttributes, WidgetRecord } from '#work/records.ts'

import { renderWidget } from '../renderWidget.tsx'

/** What fills one slot of one row. */
export interface SlotContent {
  /** The template's widget, which every row repeats. */
  widget: WidgetRecord
  /** What the program changed for this row alone. */
  overrides?: WidgetAttributes
  /** The row's cell of the column that the slot is bound to. */
  cell?: { value: unknown }
}

export interface ListOfSlots {
  id: string
  type: string
  isDisabled: boolean
}

/** The index is missing for the template itself, which a list without rows shows. */
export function renderListViewerSlot(
  list: ListOfSlots,
  slotName: string,
  { widget, overrides, cell }: SlotContent,
  index?: number,
): ReactNode {
  const attributes = { ...widget.attributes, ...overrides }
  const isText = widget.type === 'TEXT_WIDGET'
  if (isText) {
    if (list.isDisabled) attributes.color = slotName === 'titleSlot' ? '#7C7C7C' : '#CACACA'
    attributes.content = valueToText(cell ? cell.value || '' : attributes.content)
  } else if (cell?.value) {
    if (hasImageResource(cell.value)) attributes.fileId = cell.value
    else tellMissingImage(list)
  }
  const id = index === undefined ? widget.id : `${widget.id}_${index}`
  return renderWidget({ ...widget, id, attributes }, true)
}

const tellMissingImage = ({ id, type }: ListOfSlots) =>
  runtimeLog.widgetError({
    widgetId: id,
    widgetType: type,
    message: 'ListViewerWidget.imageNotExists',
  })
