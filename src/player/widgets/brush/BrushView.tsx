import { useStageChild } from '../stages/useStageChild.ts'
import type { WidgetViewProps } from '../widgetViews.ts'
import { destroyBrush } from './brushOnStage.ts'
import { showBrush } from './showBrush.ts'

const brush = { show: showBrush, destroy: destroyBrush }

/** Draws nothing into the page. */
export function BrushView({ widget, onload }: WidgetViewProps) {
  useStageChild(widget.id, brush, onload)
  return null
}
