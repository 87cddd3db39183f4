import { omit } from '#base/records.ts'
import type { WidgetRecord } from '#work/records.ts'
import { WidgetType } from '#work/widgetTypes.ts'

/** For the player any error message is an error, and every input field once came with an empty one. */
export function withoutEmptyError(widget: WidgetRecord): WidgetRecord {
  const { type, attributes } = widget
  const isEmpty = type === WidgetType.INPUT_WIDGET && attributes.errorMessage === ''
  return isEmpty ? { ...widget, attributes: omit(attributes, ['errorMessage']) } : widget
}
