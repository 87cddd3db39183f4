import { normalize_angle } from '../geometry.ts'
import type { Actor } from './actor.ts'

/** What a tween can change. Positions and `rotation` have y up, `pixi_rotation` is clockwise. */
export interface ActorValues {
  position_x?: number
  position_y?: number
  scale_x?: number
  scale_y?: number
  rotation?: number
  pixi_rotation?: number
  alpha?: number
}

export const readActorValues = ({ sprite, rotation_value }: Actor): Required<ActorValues> => ({
  position_x: sprite.x,
  position_y: 0 - sprite.y,
  scale_x: sprite.scale.x,
  scale_y: sprite.scale.y,
  rotation: rotation_value,
  pixi_rotation: sprite.rotation,
  alpha: sprite.alpha,
})

/** Both coordinates in one move: a pen would draw a staircase else. */
export function writeActorValues(actor: Actor, values: ActorValues): void {
  const { position_x, position_y, scale_x, scale_y, rotation, pixi_rotation, alpha } = values
  const { sprite } = actor
  if (position_x !== undefined || position_y !== undefined) {
    actor.set_pixi_position(
      position_x ?? sprite.x,
      position_y === undefined ? sprite.y : 0 - position_y,
    )
  }
  if (scale_x !== undefined || scale_y !== undefined) {
    actor.set_pixi_scale(scale_x ?? sprite.scale.x, scale_y ?? sprite.scale.y)
  }
  if (rotation !== undefined) actor.set_rotation(rotation)
  if (pixi_rotation !== undefined) actor.set_pixi_rotation(normalize_angle(pixi_rotation))
  if (alpha !== undefined) actor.set_alpha(alpha)
}
