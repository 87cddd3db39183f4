import { useStageChild } from '../stages/useStageChild.ts'
import type { WidgetViewProps } from '../widgetViews.ts'
import { showActor } from './showActor.ts'

/** Draws nothing into the page. */
export function ActorView({ widget, onload }: WidgetViewProps) {
  useStageChild(widget.id, showActor, onload)
  return null
}
