// Physics counts in metres, seconds and newtons, from the middle of the view, with y down.
import type { Point, Size } from '../geometry.ts'
import { sample_point_to_texture } from '../textures/texels.ts'

const PIXELS_PER_METRE = 10

export const PHYSICS_TIME_STEP = 1 / 60
export const VELOCITY_ITERATIONS = 8
export const POSITION_ITERATIONS = 3
export const DEFAULT_GRAVITY = 50

export const PARTICLE_RADIUS = 1.2

/** Longer than any view: what leaves a corner must not slip behind a wall. */
export const EDGE_HALF_SIZE = 1000
export const EDGE_DENSITY = 1

export const DEFAULT_DENSITY = 1
export const DEFAULT_FRICTION = 0.3
export const DEFAULT_RESTITUTION = 0.2

/** For thinner shapes the library makes a box of its own, or nothing at all. */
export const MIN_THICKNESS = 0.01

// A softer drag couldn't lift large bodies.
export const DRAG_FORCE_PER_MASS = 1000
export const DRAG_STIFFNESS = 600_000
export const DRAG_DAMPING = 40_000

export const pixels_to_metres = (pixels: number): number => pixels / PIXELS_PER_METRE

export const metres_to_pixels = (metres: number): number => metres * PIXELS_PER_METRE

/** One text for two ids, in their order. */
export const collision_key = (a: string, b: string): string => `${a.length}:${a}${b}`

/** From a texture's outline to metres around the middle of the picture, which has that scale. */
export function outline_point_to_metres(point: Point, texture: Size, scale: Point): Point {
  const { x, y } = sample_point_to_texture(point, texture)
  return {
    x: pixels_to_metres(x - texture.width / 2) * scale.x,
    y: pixels_to_metres(y - texture.height / 2) * scale.y,
  }
}
