import type { Container } from 'pixi.js'

import type { Actor, ActorChange } from '#stage/actor/actor.ts'
import type { Size } from '#stage/geometry.ts'
import { is_actor } from '#stage/nodeOwners.ts'
import type { VideoPlayable } from '#stage/playables/videoPlayable.ts'

export type OutlineTarget = Actor | VideoPlayable

/** What the renderer draws for a target. */
export const nodeOf = (target: OutlineTarget): Container =>
  is_actor(target) ? target.sprite : target.container

interface OutlineSteps {
  /** Around the origin, as large as the target is shown. */
  draw: (size: Size) => void
  on_visible: (visible: boolean) => void
  on_destroy: () => void
}

/** Lays the outline over the target, wherever that goes, until the answer is called. */
export function followTarget(
  outline: Container,
  target: OutlineTarget,
  { draw, on_visible, on_destroy }: OutlineSteps,
): () => void {
  const node = nodeOf(target)
  const place = () => {
    const { position, rotation, pivot, scale } = node
    outline.position.copyFrom(position)
    outline.rotation = rotation
    // The outline itself is never scaled: its lines would get thicker.
    outline.pivot.set(pivot.x * scale.x, pivot.y * scale.y)
  }
  const redraw = () => {
    place()
    draw(node.getSize())
  }
  const onChange = ({ visible, scale, texture, position, pivot, rotation }: ActorChange) => {
    if (visible !== undefined) on_visible(visible)
    if (scale || texture) redraw()
    else if (position || pivot || rotation !== undefined) place()
  }
  target.add_listener('change', onChange)
  target.add_listener('destroy', on_destroy)
  redraw()
  on_visible(target.get_visible())
  return () => {
    target.remove_listener('change', onChange)
    target.remove_listener('destroy', on_destroy)
  }
}
