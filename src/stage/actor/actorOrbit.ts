import { type Point, rotate_point } from '../geometry.ts'
import { StageError } from '../stageResult.ts'
import type { Actor } from './actor.ts'

/** Where the actor stands as seen from the one it circles, until it moves in another way. */
export interface RotateAround {
  actor_id: string
  offset: Point
  is_rotating: boolean
}

export function rotateAroundActor(
  actor: Actor,
  actor_id: string,
  angle: number,
): StageError | undefined {
  const other = actor.data.get_internal_actor(actor_id)
  if (!other) return new StageError(`Cannot find actor ${actor_id}`)
  const centre = other.get_position()
  const position = actor.get_position()
  if (actor.current_rotate_around_actor?.actor_id !== actor_id) {
    const offset = { x: position.x - centre.x, y: position.y - centre.y }
    actor.current_rotate_around_actor = { actor_id, offset, is_rotating: true }
  }
  const orbit = actor.current_rotate_around_actor
  orbit.is_rotating = true
  if (other.current_rotate_around_actor?.actor_id === actor.id) {
    const target = rotate_point(position, centre, angle)
    actor.set_position(target.x, target.y)
  } else {
    orbit.offset = rotate_point(orbit.offset, { x: 0, y: 0 }, angle)
    actor.set_position(centre.x + orbit.offset.x, centre.y + orbit.offset.y)
  }
  actor.set_rotation(actor.get_rotation() + angle)
  orbit.is_rotating = false
  return undefined
}
