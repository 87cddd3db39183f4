import type { BoundsVertices, Point, Transform } from '../geometry.ts'
import { apply_transform, box_of, invert_transform } from '../geometry.ts'
import type { Actor } from './actor.ts'

/**
 * From the picture, measured from its middle, to the renderer's coordinates. The renderer's own
 * answer is that of the frame drawn last, and nothing for a hidden actor.
 */
export function placementOf({ sprite, parent_scene }: Actor): Transform {
  sprite.updateLocalTransform()
  const { a, b, c, d, tx, ty } = sprite.localTransform
  // Only a change of scenes moves the layers above the actor.
  const { x, y } = parent_scene.container.position
  return { a, b, c, d, tx: tx + x, ty: ty + y }
}

/** The box around the whole picture, transparent rims included. */
export const boxOf = (actor: Actor): BoundsVertices =>
  box_of(placementOf(actor), actor.sprite.texture)

/** The picture's middle if the actor stood at that position, both with y down. */
export function get_actor_center({ sprite }: Actor, position: Point): Point {
  sprite.updateLocalTransform()
  const { tx, ty } = sprite.localTransform
  return { x: position.x + tx - sprite.x, y: position.y + ty - sprite.y }
}

/** Takes texture pixels from the top left corner, gives the renderer's coordinates. */
export function texture_point_to_stage(point: Point, actor: Actor): Point {
  const { width, height } = actor.sprite.texture
  return apply_transform(placementOf(actor), {
    x: point.x - width / 2,
    y: point.y - height / 2,
  })
}

/** Takes the renderer's coordinates, gives texture pixels; nothing for an actor that is scaled to 0. */
export function stage_point_to_texture(point: Point, actor: Actor): Point | undefined {
  const inverse = invert_transform(placementOf(actor))
  if (!inverse) return undefined
  const { width, height } = actor.sprite.texture
  const { x, y } = apply_transform(inverse, point)
  return { x: x + width / 2, y: y + height / 2 }
}
