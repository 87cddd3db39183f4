import type { Actor } from '#stage/actor/actor.ts'
import { coversPicture } from '#stage/actor/actorCollision.ts'

import { isUnseenBrush } from './unseenBrush.ts'

/** While the brush can't be seen, it is pressed only where no actor lies. */
export function leavePressesToActors(brush: Actor): void {
  const { sprite, parent_scene } = brush
  const isActorAt = (x: number, y: number) =>
    parent_scene.get_actors().some((actor) => {
      if (!actor.get_visible() || isUnseenBrush(actor.id)) return false
      // Brush and actor as they were drawn last: so the renderer has found the point, too.
      const point = actor.sprite.toLocal({ x, y }, sprite, undefined, true)
      return coversPicture(actor, point.x, point.y)
    })
  sprite.hitArea = {
    contains: (x, y) => coversPicture(brush, x, y) && !(isUnseenBrush(brush.id) && isActorAt(x, y)),
  }
}
