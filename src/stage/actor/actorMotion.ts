import { normalize_angle, type Point, rotate_point } from '../geometry.ts'
import { RotationType } from '../stageTypes.ts'
import type { Actor } from './actor.ts'
import { get_actor_center } from './actorPlacement.ts'

export function moveForward(actor: Actor, distance: number): void {
  const { x, y } = actor.sprite.position
  const direction = actor.rotation_value
  actor.set_pixi_position(x + Math.cos(direction) * distance, y - Math.sin(direction) * distance)
}

/** The actor keeps its mirrored sides, so a negative factor counts as 0. */
export function setScale(actor: Actor, x: number, y: number): void {
  const isMirrored = actor.is_rotation_flipped !== actor.is_vertical_flipped
  actor.set_pixi_scale(
    Math.max(x, 0) * (isMirrored ? -1 : 1),
    Math.max(y, 0) * (actor.is_horizontal_flipped ? -1 : 1),
  )
}

/** "vertical" mirrors left to right and "horizontal" top to bottom. */
export function setFlipped(actor: Actor, kind: string): void {
  const { x, y } = actor.sprite.scale
  if (kind === 'vertical') {
    actor.set_pixi_scale(-x, y)
    actor.is_vertical_flipped = !actor.is_vertical_flipped
  } else if (kind === 'horizontal') {
    actor.set_pixi_scale(x, -y)
    actor.is_horizontal_flipped = !actor.is_horizontal_flipped
  }
}

export function setRotation(actor: Actor, angle: number): void {
  const direction = normalize_angle(angle)
  const type = actor.rotation_type
  actor.rotation_value = direction
  // Straight up counts as left, straight down as right.
  const isFacingLeft = direction >= Math.PI / 2 || direction < -Math.PI / 2
  const isMirrored = type === RotationType.LEFT_RIGHT && isFacingLeft
  actor.set_pixi_rotation(type === RotationType.ALL ? 0 - direction : 0)
  if (isMirrored === actor.is_rotation_flipped) return
  actor.is_rotation_flipped = isMirrored
  const { x, y } = actor.sprite.scale
  actor.set_pixi_scale(-x, y)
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
