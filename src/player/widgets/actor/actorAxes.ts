// How actor widgets mirror: "horizontal" left to right, "vertical" upside down. The stage engine has it
// the other way round, and so have the backgrounds of its scenes.
import type { Actor } from '#stage/actor/actor.ts'
import { type FlipAxes, setFlipped, setScale } from '#stage/facing.ts'

const WIDGET_FLIP_AXES: FlipAxes = { x: 'horizontal', y: 'vertical' }

export function flipByAxis(this: Actor, direction: string): void {
  setFlipped(this, direction, WIDGET_FLIP_AXES)
}

export function scaleByAxis(this: Actor, x: number, y: number = x): void {
  setScale(this, x, y, WIDGET_FLIP_AXES)
}
