import type { Point } from '../geometry.ts'
import { trace_outline } from './outline.ts'
import type { Texels } from './texels.ts'

/** One of the separate parts of a picture, with its place there. */
interface PicturePart extends Texels {
  x: number
  y: number
}

/** Those who cut figures out of photos leave single pixels behind. */
const LEAST_SHARE_OF_LARGEST = 0.01
/** A picture may be all dots. */
const MAX_PARTS = 100

/** The outlines of a picture's separate parts, the largest first. */
export const trace_parts = (texels: Texels, step?: number): Point[][] =>
  findParts(texels).map(({ pixels, width, height, x, y }) =>
    trace_outline(pixels, width, height, { mode: 'step', step }).map((point) => ({
      x: point.x + x,
      y: point.y + y,
    })),
  )

/** A band around all points, with a point at each step. */
export function find_band(points: readonly Point[], step: number): Point[] {
  const sorted = [...points].sort((a, b) => a.x - b.x || a.y - b.y)
  const corners = [...halfBand(sorted), ...halfBand(sorted.reverse())]
  return corners.flatMap((from, index) => {
    const to = corners[(index + 1) % corners.length]!
    const count = Math.max(1, Math.floor(Math.hypot(to.x - from.x, to.y - from.y) / step))
    return Array.from({ length: count }, (_, part) => ({
      x: from.x + ((to.x - from.x) * part) / count,
      y: from.y + ((to.y - from.y) * part) / count,
    }))
  })
}

/** One side of the band, without its last point. */
function halfBand(points: readonly Point[]): Point[] {
  const band: Point[] = []
  for (const point of points) {
    while (band.length > 1 && isWithin(band, point)) band.pop()
    band.push(point)
  }
  return band.slice(0, -1)
}

/** Whether the band would run inside its last point. */
function isWithin(band: readonly Point[], next: Point): boolean {
  const [from, last] = band.slice(-2) as [Point, Point]
  return (last.x - from.x) * (next.y - from.y) <= (last.y - from.y) * (next.x - from.x)
}

function findParts({ pixels, width, height }: Texels): PicturePart[] {
  const isOpen = Uint8Array.from(pixels, (pixel) => (pixel > 0xffffff ? 1 : 0))
  const parts: number[][] = []
  for (let start = isOpen.indexOf(1); start >= 0; start = isOpen.indexOf(1, start)) {
    parts.push(takePart(isOpen, start, width, height))
  }
  parts.sort((a, b) => b.length - a.length)
  const least = (parts[0]?.length ?? 0) * LEAST_SHARE_OF_LARGEST
  return parts
    .slice(0, MAX_PARTS)
    .filter(({ length }) => length >= least)
    .map((part) => cutOut(part, width))
}

/** The numbers of all opaque pixels that hang together with the first. */
function takePart(isOpen: Uint8Array, start: number, width: number, height: number): number[] {
  const part = [start]
  isOpen[start] = 0
  const take = (pixel: number) => {
    if (!isOpen[pixel]) return
    isOpen[pixel] = 0
    part.push(pixel)
  }
  // The list grows while it is read.
  for (const pixel of part) {
    const x = pixel % width
    if (x > 0) take(pixel - 1)
    if (x < width - 1) take(pixel + 1)
    if (pixel >= width) take(pixel - width)
    if (pixel < width * (height - 1)) take(pixel + width)
  }
  return part
}

/** With a free pixel on each side: an outline begins at the first corner. */
function cutOut(part: readonly number[], pictureWidth: number): PicturePart {
  let [left, right, top, bottom] = [Infinity, 0, Infinity, 0]
  for (const pixel of part) {
    const x = pixel % pictureWidth
    const y = Math.floor(pixel / pictureWidth)
    left = Math.min(left, x)
    right = Math.max(right, x)
    top = Math.min(top, y)
    bottom = Math.max(bottom, y)
  }
  const width = right - left + 3
  const height = bottom - top + 3
  const pixels = new Uint32Array(width * height)
  for (const pixel of part) {
    const x = (pixel % pictureWidth) - left + 1
    const y = Math.floor(pixel / pictureWidth) - top + 1
    pixels[y * width + x] = 0xffffffff
  }
  return { pixels, width, height, x: left - 1, y: top - 1 }
}
