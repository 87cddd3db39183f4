import { type Point, rotate_point } from '../geometry.ts'
import type { Actor } from './actor.ts'
import { get_actor_center } from './actorPlacement.ts'

export function moveForward(actor: Actor, distance: number): void {
  const { x, y } = actor.sprite.position
  const direction = actor.rotation_value
  actor.set_pixi_position(x + Math.cos(direction) * distance, y - Math.sin(direction) * distance)
}

/** The picture stays, and turns about that point from now on. */
export function setPivotByStagePoint(actor: Actor, x: number, y: number): void {
  const point = { x, y: 0 - y }
  for (const style of actor.styles.values()) {
    style.pivot = actor.map_local_point_to_pivot(point, style.pivot)
  }
  const pivot = actor.map_local_point_to_pivot(point, actor.sprite.pivot)
  actor.set_pixi_position(point.x, point.y)
  actor.set_pixi_pivot(pivot.x, pivot.y)
}

export function resetPivot(actor: Actor): void {
  for (const style of actor.styles.values()) style.pivot = { x: 0, y: 0 }
  const centre = get_actor_center(actor, actor.sprite.position)
  actor.set_pixi_position(centre.x, centre.y)
  actor.set_pixi_pivot(0, 0)
}

/** The texture point, from the picture's middle, that shows at the given point under that pivot. */
export function mapLocalPointToPivot({ sprite }: Actor, point: Point, pivot: Point): Point {
  const { position, scale, rotation } = sprite
  const upright = rotate_point(point, position, -rotation)
  // A side that is scaled to 0 has no point to find: it keeps its pivot.
  return {
    x: scale.x ? pivot.x + (upright.x - position.x) / scale.x : pivot.x,
    y: scale.y ? pivot.y + (upright.y - position.y) / scale.y : pivot.y,
  }
}
