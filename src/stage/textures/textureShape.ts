import type { Texture } from 'pixi.js'

import { clamp_range, type Point } from '../geometry.ts'
import { split_convex } from './convexSplit.ts'
import { find_corners, trace_outline } from './outline.ts'
import { trace_parts, trace_whole } from './pictureParts.ts'
import { find_inner_points, sample_size, type Texels } from './texels.ts'
import { drawTexture } from './textureDrawing.ts'

/** What is worked out from a texture's pixels, each part when it is first asked for. */
interface TextureShape {
  /** Null for a picture that may not be read. */
  texels?: Texels | null
  outline?: Point[]
  innerPoints?: Point[]
  convexGroups?: Point[][]
  band?: Point[]
}

/** Between two points of an outline. */
const OUTLINE_STEP = 5

const shapes = new WeakMap<Texture, TextureShape>()

export const forgetShape = (texture: Texture): boolean => shapes.delete(texture)

export function texelsOf(texture: Texture): Texels | undefined {
  const shape = shapeOf(texture)
  if (shape.texels === undefined) shape.texels = readTexels(texture) ?? null
  return shape.texels ?? undefined
}

export function outlineOf(texture: Texture): Point[] {
  const shape = shapeOf(texture)
  const texels = texelsOf(texture)
  shape.outline ??= texels
    ? trace_outline(texels.pixels, texels.width, texels.height, {
        mode: 'step',
        step: OUTLINE_STEP,
      })
    : []
  return shape.outline
}

export function innerPointsOf(texture: Texture): Point[] {
  const shape = shapeOf(texture)
  const texels = texelsOf(texture)
  shape.innerPoints ??= texels ? find_inner_points(texels) : []
  return shape.innerPoints
}

export function convexGroupsOf(texture: Texture): Point[][] {
  const shape = shapeOf(texture)
  if (!shape.convexGroups) {
    shape.convexGroups = []
    // The tolerance for large pictures would make a square of a small ball.
    const tolerance = clamp_range(1, 5, Math.max(texture.width, texture.height) / 40)
    const texels = texelsOf(texture)
    for (const outline of texels ? trace_parts(texels) : []) {
      split_convex(cornersOf(outline, tolerance), shape.convexGroups)
    }
  }
  return shape.convexGroups
}

/** One outline, also for a picture of several parts. */
export function bandOf(texture: Texture): Point[] {
  const shape = shapeOf(texture)
  const texels = texelsOf(texture)
  shape.band ??= texels ? trace_whole(texels, OUTLINE_STEP) : []
  return shape.band
}

/** A line's are found by a closer look. */
function cornersOf(outline: readonly Point[], tolerance: number): Point[] {
  const corners = find_corners(outline, tolerance)
  return corners.length > 2 || tolerance < 0.5 ? corners : cornersOf(outline, tolerance / 2)
}

function shapeOf(texture: Texture): TextureShape {
  const shape = shapes.get(texture) ?? {}
  shapes.set(texture, shape)
  return shape
}

function readTexels(texture: Texture): Texels | undefined {
  const { width, height } = sample_size(texture)
  const canvas = document.createElement('canvas')
  canvas.width = width
  canvas.height = height
  const context = canvas.getContext('2d', { willReadFrequently: true })
  if (!context || !drawTexture(context, texture, { left: 0, top: 0, width, height })) {
    return undefined
  }
  try {
    const { data } = context.getImageData(0, 0, width, height)
    return { pixels: new Uint32Array(data.buffer), width, height }
  } catch {
    // A picture of another server, or on a page from a file: it is shown, but never touched.
    return undefined
  }
}
