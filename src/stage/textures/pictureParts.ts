import type { Point } from '../geometry.ts'
import { trace_part } from './outline.ts'
import type { Texels } from './texels.ts'

/** Those who cut figures out of photos leave single pixels behind. */
const LEAST_SHARE_OF_LARGEST = 0.01
/** A picture with more parts is all dots, and a body of so many parts would hold up the page. */
const MAX_PARTS = 100

/** The outlines of a picture's separate parts. What is all dots has a single one, around them. */
export function trace_parts(texels: Texels): Point[][] {
  const parts = findParts(texels)
  if (parts.length > MAX_PARTS) return [findBand(parts, texels.width)]
  return parts.map(([first]) => trace_part(texels, first!))
}

/** One outline with a point at each step: a band runs around several parts. */
export function trace_whole(texels: Texels, step: number): Point[] {
  const parts = findParts(texels)
  if (parts.length === 1) return trace_part(texels, parts[0]![0]!, step)
  const corners = findBand(parts, texels.width)
  return corners.flatMap((from, index) => {
    const to = corners[(index + 1) % corners.length]!
    const count = Math.max(1, Math.floor(Math.hypot(to.x - from.x, to.y - from.y) / step))
    return Array.from({ length: count }, (_, part) => ({
      x: from.x + ((to.x - from.x) * part) / count,
      y: from.y + ((to.y - from.y) * part) / count,
    }))
  })
}

/** Each as the numbers of its pixels, the first in row order first. */
function findParts({ pixels, width, height }: Texels): Uint32Array[] {
  const isOpen = pixels.map((pixel) => (pixel > 0xffffff ? 1 : 0))
  const parts: Uint32Array[] = []
  // All parts lie in it one after the other.
  const taken = new Uint32Array(pixels.length)
  let count = 0
  const take = (pixel: number) => {
    if (!isOpen[pixel]) return
    isOpen[pixel] = 0
    taken[count++] = pixel
  }
  for (let start = isOpen.indexOf(1); start >= 0; start = isOpen.indexOf(1, start)) {
    const first = count
    take(start)
    // Pixels that hang together with the first are added while the list is read.
    for (let next = first; next < count; next++) {
      const pixel = taken[next]!
      const x = pixel % width
      if (x > 0) take(pixel - 1)
      if (x < width - 1) take(pixel + 1)
      if (pixel >= width) take(pixel - width)
      if (pixel < width * (height - 1)) take(pixel + width)
    }
    parts.push(taken.subarray(first, count))
  }
  const largest = parts.reduce((most, { length }) => Math.max(most, length), 0)
  return parts.filter(({ length }) => length >= largest * LEAST_SHARE_OF_LARGEST)
}

/** The corners of a band around all parts. */
function findBand(parts: readonly Uint32Array[], width: number): Point[] {
  // One point for each row of pixel corners.
  const lefts: Point[] = []
  const rights: Point[] = []
  for (const part of parts) {
    for (const pixel of part) {
      const x = pixel % width
      const top = Math.floor(pixel / width)
      for (const y of [top, top + 1]) {
        if (!(lefts[y] && lefts[y].x <= x)) lefts[y] = { x, y }
        if (!(rights[y] && rights[y].x > x)) rights[y] = { x: x + 1, y }
      }
    }
  }
  return [...stretch(lefts), ...stretch(rights.reverse())]
}

/** One side of the band: it touches only the points that stand out. */
function stretch(points: readonly Point[]): Point[] {
  const side: Point[] = []
  points.forEach((point) => {
    while (side.length > 1 && isPassed(side, point)) side.pop()
    side.push(point)
  })
  return side
}

/** Whether the way to the next point leaves out the last one. */
function isPassed(side: readonly Point[], next: Point): boolean {
  const [from, last] = side.slice(-2) as [Point, Point]
  return (last.x - from.x) * (next.y - from.y) >= (last.y - from.y) * (next.x - from.x)
}
