/*
 * Hands the widget's id, the show and destroy pair and the onload callback to the stage hook, and
 * renders null.
 */
import { useStageChild } from '../stages/useStageChild.ts'
import type { WidgetViewProps } from '../widgetViews.ts'
import { destroyActor, showActor } from './showActor.ts'

const actor = { show: showActor, destroy: destroyActor }

/** Draws nothing into the page. */
export function ActorView({ widget, onload }: WidgetViewProps) {
  useStageChild(widget.id, actor, onload)
  return null
}
