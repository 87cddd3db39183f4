import type { Point, Size, Transform } from '../geometry.ts'
import { invert_transform } from '../geometry.ts'

/** A picture's pixels as touches are tested on them: one value each, alpha in the top 8 bits. */
export interface Texels extends Size {
  pixels: Uint32Array
}

/** A photo of a phone's camera would take 48 MB. */
const MAX_SAMPLES = 1_000_000
const INNER_POINT_DISTANCE = 12

/** The size of the grid in which a picture is read. */
export function sample_size({ width, height }: Size): Size {
  const shrink = Math.min(1, Math.sqrt(MAX_SAMPLES / (width * height)))
  return {
    width: Math.max(1, Math.ceil(width * shrink)),
    height: Math.max(1, Math.ceil(height * shrink)),
  }
}

export function sample_point_to_texture(point: Point, texture: Size): Point {
  const grid = sample_size(texture)
  return {
    x: (point.x * texture.width) / grid.width,
    y: (point.y * texture.height) / grid.height,
  }
}

export function texture_point_to_sample(point: Point, texture: Size): Point {
  const grid = sample_size(texture)
  return {
    x: Math.floor((point.x * grid.width) / texture.width),
    y: Math.floor((point.y * grid.height) / texture.height),
  }
}

/** Takes whole numbers. What lies outside the picture is transparent. */
export function is_opaque({ pixels, width, height }: Texels, x: number, y: number): boolean {
  return x >= 0 && y >= 0 && x < width && y < height && pixels[y * width + x]! > 0xffffff
}

/** Points of a wide grid that have opaque pixels on all four sides. */
export function find_inner_points(texels: Texels): Point[] {
  const points: Point[] = []
  for (let y = 0; y < texels.height; y += INNER_POINT_DISTANCE) {
    for (let x = 0; x <= texels.width; x += INNER_POINT_DISTANCE) {
      const isInside =
        is_opaque(texels, x - 1, y - 1) &&
        is_opaque(texels, x, y - 1) &&
        is_opaque(texels, x - 1, y) &&
        is_opaque(texels, x, y)
      if (isInside) points.push({ x, y })
    }
  }
  return points
}

/** A picture in its place on the stage: asked for many points, it inverts the transform once. */
export interface PlacedTexels {
  texels: Texels
  toSample: Transform
}

/** The transform's origin is the picture's middle. Nothing when it is scaled to 0. */
export function place_texels(
  texels: Texels,
  texture: Size,
  transform: Transform,
): PlacedTexels | undefined {
  const inverse = invert_transform(transform)
  if (!inverse) return undefined
  const x = texels.width / texture.width
  const y = texels.height / texture.height
  return {
    texels,
    toSample: {
      a: inverse.a * x,
      b: inverse.b * y,
      c: inverse.c * x,
      d: inverse.d * y,
      tx: (inverse.tx + texture.width / 2) * x,
      ty: (inverse.ty + texture.height / 2) * y,
    },
  }
}

export function covers_point({ texels, toSample: t }: PlacedTexels, x: number, y: number): boolean {
  return is_opaque(
    texels,
    Math.floor(t.a * x + t.c * y + t.tx),
    Math.floor(t.b * x + t.d * y + t.ty),
  )
}

/** From the grid's points to the stage, for a transform whose origin is the picture's middle. */
export function sample_to_stage(texture: Size, t: Transform): Transform {
  const grid = sample_size(texture)
  const x = texture.width / grid.width
  const y = texture.height / grid.height
  return {
    a: t.a * x,
    b: t.b * x,
    c: t.c * y,
    d: t.d * y,
    tx: t.tx - (t.a * texture.width + t.c * texture.height) / 2,
    ty: t.ty - (t.b * texture.width + t.d * texture.height) / 2,
  }
}
