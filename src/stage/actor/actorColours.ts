import { toRgbBytes } from '#base/colours.ts'

import { clamp_range, type Point, type Size } from '../geometry.ts'
import { sample_size, sample_to_stage } from '../textures/texels.ts'
import { innerPointsOf, outlineOf } from '../textures/textureShape.ts'
import type { Actor } from './actor.ts'
import { hasLeftStage } from './actorCollision.ts'
import { boxOf, placementOf } from './actorPlacement.ts'

/** A part of the view: its top left corner in the renderer's coordinates. */
export type StageRegion = Point & Size

const MARGIN = 5

/** Whether a point of the actor lies on that colour, of whatever is drawn beside the actor. */
export function bumpedColor(actor: Actor, colour: unknown): boolean {
  if (!actor.current_style || hasLeftStage(actor)) return false
  const region = regionOf(actor)
  if (!region.width || !region.height) return false
  const { texture } = actor.sprite
  const points = [...innerPointsOf(texture), ...outlineOf(texture)]
  return points.length > 0 && colorMatchTexturePoints(actor, region, points, colour)
}

/** The actor's box with a margin, as far as it lies in the view. */
export function regionOf(actor: Actor): StageRegion {
  const { width, height } = actor.app.get_app_view_size()
  const box = boxOf(actor)
  const left = clamp_range(-width / 2, width / 2, box.min_x - MARGIN)
  const right = clamp_range(-width / 2, width / 2, box.max_x + MARGIN)
  const top = clamp_range(-height / 2, height / 2, box.min_y - MARGIN)
  const bottom = clamp_range(-height / 2, height / 2, box.max_y + MARGIN)
  return {
    x: Math.round(left),
    y: Math.round(top),
    width: Math.floor(right - left),
    height: Math.floor(bottom - top),
  }
}

function colorMatchTexturePoints(
  actor: Actor,
  region: StageRegion,
  points: readonly Point[],
  colour: unknown,
): boolean {
  const rgb = toRgbBytes(colour)
  if (!rgb) return false
  const grid = sample_size(region)
  const scale = grid.width / region.width
  const pixels = drawWithout(actor, region, grid, scale)
  const t = sample_to_stage(actor.sprite.texture, placementOf(actor))
  return points.some((point) => {
    const x = Math.floor((t.a * point.x + t.c * point.y + t.tx - region.x) * scale)
    const y = Math.floor((t.b * point.x + t.d * point.y + t.ty - region.y) * scale)
    if (x < 0 || y < 0 || x >= grid.width || y >= grid.height) return false
    return color_match(rgb, pixels, 4 * (x + y * grid.width))
  })
}

/** Compares the upper five bits of red and green and the upper four of blue. */
function color_match(
  [red, green, blue]: readonly [number, number, number],
  pixels: ArrayLike<number>,
  index: number,
): boolean {
  if (!pixels[index + 3]) return false
  return (
    (red & 248) === (pixels[index]! & 248) &&
    (green & 248) === (pixels[index + 1]! & 248) &&
    (blue & 240) === (pixels[index + 2]! & 240)
  )
}

function drawWithout(
  actor: Actor,
  region: StageRegion,
  size: Size,
  scale: number,
): Uint8ClampedArray {
  const { sprite } = actor
  const { alpha } = sprite
  // Less work than hiding it: the renderer keeps its list of what to draw.
  sprite.alpha = 0
  try {
    return actor.app.read_region(region, size, scale)
  } finally {
    sprite.alpha = alpha
  }
}
