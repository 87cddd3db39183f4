import type { WidgetRecord } from '#work/records.ts'
import { WidgetType } from '#work/widgetTypes.ts'

/** For the player any error message is an error, and every input field once came with an empty one. */
export function withoutEmptyError(widget: WidgetRecord): WidgetRecord {
  const { errorMessage, ...attributes } = widget.attributes
  const isEmpty = widget.type === WidgetType.INPUT_WIDGET && errorMessage === ''
  return isEmpty ? { ...widget, attributes } : widget
}
