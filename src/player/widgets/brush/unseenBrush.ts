// Nobody sees a brush without a cursor. Many follow the pointer, and would take all presses of a canvas.
import { getWidgetRecord } from '#player/runtime/widgetAccess.ts'

import { hasCursor } from './brushModel.ts'

export function isUnseenBrush(id: string): boolean {
  const widget = getWidgetRecord(id)
  return widget?.type === 'BRUSH_WIDGET' && !hasCursor(widget.attributes)
}
