import type { Point } from '../geometry.ts'
import { is_opaque, type Texels } from './texels.ts'

interface OutlineOptions {
  /** Which points of the way are kept: each after a turn, each after `step` moves, or both. */
  mode: 'vertex' | 'step' | 'mixed'
  step?: number
  /** How far the simplified outline may lie from the traced one, in pixels. */
  tolerance?: number
}

const OutlineStep = { MOVE_UP: 0, MOVE_DOWN: 1, MOVE_LEFT: 2, MOVE_RIGHT: 3, SKIP: 4 } as const
type OutlineStep = (typeof OutlineStep)[keyof typeof OutlineStep]

const { MOVE_UP, MOVE_DOWN, MOVE_LEFT, MOVE_RIGHT, SKIP } = OutlineStep

/** By the opaque pixels around a corner: 1 up left, 2 up right, 4 down left, 8 down right. */
const STEPS: readonly OutlineStep[] = [
  SKIP,
  MOVE_UP,
  MOVE_RIGHT,
  MOVE_RIGHT,
  MOVE_LEFT,
  MOVE_UP,
  SKIP, // two pixels that only touch at this corner: the way decides
  MOVE_RIGHT,
  MOVE_DOWN,
  SKIP, // the other two
  MOVE_DOWN,
  MOVE_DOWN,
  MOVE_LEFT,
  MOVE_UP,
  MOVE_LEFT,
  SKIP,
]

/** Follows the outline of the opaque pixels. Its points are the corners of pixels. */
export function trace_outline(
  pixels: Uint32Array,
  width: number,
  height: number,
  options: OutlineOptions = { mode: 'vertex' },
): Point[] {
  const texels = { pixels, width, height }
  const start = pixels.findIndex((pixel, index) => index > 2 && pixel > 0xffffff)
  if (start < 0) return []
  const points = walk(texels, { x: start % width, y: Math.floor(start / width) }, options)
  return options.tolerance ? simplify(points, options.tolerance, options.step) : points
}

/** The outline of the separate part whose first pixel, in row order, has that number. */
export const trace_part = (texels: Texels, first: number, step?: number): Point[] =>
  walk(
    texels,
    { x: first % texels.width, y: Math.floor(first / texels.width) },
    { mode: 'step', step },
  )

/** The corners of a whole outline: none of its points lies farther than the tolerance from a side. */
export function find_corners(outline: readonly Point[], tolerance: number): Point[] {
  if (!outline.length) return []
  // Points that lie far apart are corners for certain.
  const start = indexOfFarthest(outline, outline[0]!)
  const ring = [...outline.slice(start), ...outline.slice(0, start + 1)]
  const middle = indexOfFarthest(ring, ring[0]!)
  const halves = [ring.slice(0, middle + 1), ring.slice(middle)]
  return halves.flatMap((half) => simplify(half, tolerance).slice(0, -1))
}

function indexOfFarthest(points: readonly Point[], from: Point): number {
  const distances = points.map(({ x, y }) => (x - from.x) ** 2 + (y - from.y) ** 2)
  return distances.reduce(
    (best, distance, index) => (distance > distances[best]! ? index : best),
    0,
  )
}

function walk(texels: Texels, start: Point, { mode, step = 1 }: OutlineOptions): Point[] {
  const points: Point[] = []
  let { x, y } = start
  let previous: OutlineStep = SKIP
  let counter = 0
  do {
    const direction = stepAt(texels, x, y, previous)
    if (direction === SKIP) break
    if (direction === MOVE_UP) y -= 1
    else if (direction === MOVE_DOWN) y += 1
    else if (direction === MOVE_LEFT) x -= 1
    else x += 1
    const hasTurned = mode !== 'step' && direction !== previous
    if (hasTurned || (mode !== 'vertex' && counter % step === 0)) points.push({ x, y })
    if (hasTurned && mode === 'mixed') counter = 0
    previous = direction
    counter += 1
  } while (x !== start.x || y !== start.y)
  return points
}

function stepAt(texels: Texels, x: number, y: number, previous: OutlineStep): OutlineStep {
  const state =
    (is_opaque(texels, x - 1, y - 1) ? 1 : 0) +
    (is_opaque(texels, x, y - 1) ? 2 : 0) +
    (is_opaque(texels, x - 1, y) ? 4 : 0) +
    (is_opaque(texels, x, y) ? 8 : 0)
  if (state === 6) return previous === MOVE_UP ? MOVE_LEFT : MOVE_RIGHT
  if (state === 9) return previous === MOVE_RIGHT ? MOVE_UP : MOVE_DOWN
  return STEPS[state]!
}

function simplify(points: Point[], tolerance: number, step?: number): Point[] {
  const first = points[0]
  const last = points[points.length - 1]
  if (points.length < 3 || !first || !last) return points
  let farthest = 0
  let distance = -1
  for (let index = 1; index < points.length - 1; index++) {
    const candidate = squaredDistance(points[index]!, first, last)
    if (candidate > distance) {
      farthest = index
      distance = candidate
    }
  }
  if (distance <= tolerance ** 2) return step ? divide(first, last, step) : [first, last]
  return [
    ...simplify(points.slice(0, farthest + 1), tolerance, step),
    ...simplify(points.slice(farthest), tolerance, step).slice(1),
  ]
}

function squaredDistance(point: Point, from: Point, to: Point): number {
  const dx = to.x - from.x
  const dy = to.y - from.y
  const squaredLength = dx ** 2 + dy ** 2
  if (!squaredLength) return 0
  const part = ((point.x - from.x) * dx + (point.y - from.y) * dy) / squaredLength
  const nearest = Math.min(Math.max(part, 0), 1)
  return (from.x + dx * nearest - point.x) ** 2 + (from.y + dy * nearest - point.y) ** 2
}

function divide(from: Point, to: Point, step: number): Point[] {
  const parts = Math.floor(Math.hypot(to.x - from.x, to.y - from.y) / step)
  const between = Array.from({ length: Math.max(parts - 1, 0) }, (_, index) => ({
    x: from.x + ((to.x - from.x) * (index + 1)) / parts,
    y: from.y + ((to.y - from.y) * (index + 1)) / parts,
  }))
  return [from, ...between, to]
}
