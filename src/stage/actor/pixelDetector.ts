/*
 * Finds the stage rectangle around points taken from an actor's current texture, either its
 * outline or its inner points. Both public methods share one cached routine and differ only in the
 * point finder they hand it. The cached box leaves out the actor's position, so a mere move costs
 * four additions, while a new texture or a changed turn or scale measures the points again.
 */
import type { Texture } from 'pixi.js'

import type { BoundsVertices, Point, Transform } from '../geometry.ts'
import { sample_to_stage } from '../textures/texels.ts'
import { innerPointsOf, outlineOf } from '../textures/textureShape.ts'
import type { Actor } from './actor.ts'
import { placementOf } from './actorPlacement.ts'

/** A box as seen from the actor, so that it holds while the actor only moves. */
interface KnownBox {
  texture: Texture
  transform: Transform
  box: BoundsVertices
}

/** The boxes around an actor's opaque pixels: closer than the one around its picture. */
export class PixelDetector {
  readonly #actor: Actor
  /**
   * Keyed by the finder function itself: each finder has one entry, which a new texture or turn
   * overwrites.
   */
  readonly #known = new Map<typeof outlineOf, KnownBox>()

  constructor(actor: Actor) {
    this.#actor = actor
  }

  get_texture_bounds_points_vertices(): BoundsVertices | undefined {
    return this.#boxAround(outlineOf)
  }

  get_texture_internal_points_vertices(): BoundsVertices | undefined {
    return this.#boxAround(innerPointsOf)
  }

  #boxAround(findPoints: typeof outlineOf): BoundsVertices | undefined {
    if (!this.#actor.current_style) return undefined
    const { texture } = this.#actor.sprite
    const transform = placementOf(this.#actor)
    let known = this.#known.get(findPoints)
    if (!known || known.texture !== texture || !isSameTurn(known.transform, transform)) {
      const points = findPoints(texture)
      if (!points.length) return undefined
      // With tx and ty at 0 the box is relative to the actor. A min_x of -10 then becomes 20 when
      // the actor stands at tx 30.
      const box = boxOfPoints(points, sample_to_stage(texture, { ...transform, tx: 0, ty: 0 }))
      known = { texture, transform, box }
      this.#known.set(findPoints, known)
    }
    const { min_x, max_x, min_y, max_y } = known.box
    const { tx, ty } = transform
    return { min_x: min_x + tx, max_x: max_x + tx, min_y: min_y + ty, max_y: max_y + ty }
  }
}

const isSameTurn = (a: Transform, b: Transform) =>
  a.a === b.a && a.b === b.b && a.c === b.c && a.d === b.d

function boxOfPoints(points: readonly Point[], t: Transform): BoundsVertices {
  // Inverted limits let the first point set all four sides. The caller has already turned away an
  // empty list, which would leave them infinite.
  const box = { min_x: Infinity, max_x: -Infinity, min_y: Infinity, max_y: -Infinity }
  for (const point of points) {
    const x = t.a * point.x + t.c * point.y + t.tx
    const y = t.b * point.x + t.d * point.y + t.ty
    box.min_x = Math.min(box.min_x, x)
    box.max_x = Math.max(box.max_x, x)
    box.min_y = Math.min(box.min_y, y)
    box.max_y = Math.max(box.max_y, y)
  }
  return box
}
