import { useStageChild } from '../stages/useStageChild.ts'
import type { WidgetViewProps } from '../widgetViews.ts'
import { showBrush } from './showBrush.ts'

/** Draws nothing into the page. */
export function BrushView({ widget, onload }: WidgetViewProps) {
  useStageChild(widget.id, showBrush, onload)
  return null
}
