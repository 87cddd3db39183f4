import type { b2Body } from '@box2d/core'

import type { Point } from '../geometry.ts'
import type { PhysicsBodyType } from '../stageTypes.ts'

/**
 * What an actor's physics asks of its body. Positions are those of the picture's middle, in metres
 * with y down; velocities have y up.
 */
export interface PhysicsBody {
  readonly type: PhysicsBodyType
  /** Takes the actor's present look, and its angle. */
  init: (position: Point) => void
  destroy: () => void
  is_enabled: () => boolean
  set_enabled: (is_enabled: boolean) => void
  set_dynamic: (is_dynamic: boolean) => void
  set_fixed_rotation: (is_fixed: boolean) => void
  /** A sensor touches others, and passes through them. */
  set_sensor: (is_sensor: boolean) => void
  get_linear_velocity: () => Point
  set_linear_velocity: (x: number, y: number) => void
  get_rotation: () => number
  set_rotation: (angle: number) => void
  get_position: () => Point
  set_position: (position: Point) => void
  /** With y down. */
  apply_force: (force: Point) => void
  /** After a change of what it may collide with. */
  refilter: () => void
  /** The body that a drag at this point has to pull. */
  get_dragged_body: (point: Point) => b2Body
  on_end_drag: () => void
  /** After each frame's step. */
  on_tick: () => void
}
