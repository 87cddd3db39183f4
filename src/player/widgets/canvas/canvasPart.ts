import { Actor } from '#stage/actor/actor.ts'

import { flipByAxis, scaleByAxis } from '../actor/actorAxes.ts'
import { addWidgetView } from '../widgetViews.ts'
import { CanvasView } from './CanvasView.tsx'

/** Before the first canvas is drawn. */
export function startCanvasPart(): void {
  // For every actor of the page: the engine's own calls go through them, too.
  Actor.prototype.set_flipped = flipByAxis
  Actor.prototype.set_scale = scaleByAxis
  addWidgetView('CANVAS_WIDGET', CanvasView)
}
