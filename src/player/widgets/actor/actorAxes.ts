// How actor widgets mirror: "horizontal" left to right, "vertical" upside down. The stage engine has it
// the other way round, and so have the backgrounds of its scenes.
import type { Actor } from '#stage/actor/actor.ts'

export function flipByAxis(this: Actor, direction: string): void {
  const { x, y } = this.sprite.scale
  if (direction === 'horizontal') {
    this.is_horizontal_flipped = !this.is_horizontal_flipped
    this.set_pixi_scale(-x, y)
  } else if (direction === 'vertical') {
    this.is_vertical_flipped = !this.is_vertical_flipped
    this.set_pixi_scale(x, -y)
  }
}

/** The actor keeps its mirrored sides, so a negative factor counts as 0. */
export function scaleByAxis(this: Actor, x: number, y: number = x): void {
  const isMirrored = this.is_horizontal_flipped !== this.is_rotation_flipped
  this.set_pixi_scale(
    Math.max(x, 0) * (isMirrored ? -1 : 1),
    Math.max(y, 0) * (this.is_vertical_flipped ? -1 : 1),
  )
}
