import { b2Vec2 } from '@box2d/core'
import { b2VoronoiDiagram } from '@box2d/particles/dist/particle/b2_voronoi_diagram.js'

import type { Point, Size } from '../geometry.ts'
import { MIN_THICKNESS } from './physicsUnits.ts'

/** Its corners are numbers of particles. */
export type Triangle = readonly [number, number, number]

/** Where the particles of an elastic body lie, and the triangles between which its picture bends. */
export interface ElasticShape {
  points: Point[]
  /** Empty where every particle can be a corner: then the particles' own triangles do. */
  triangles: Triangle[]
  /** Across its narrower side. */
  thickness: number
}

interface FillOptions {
  /** In metres, as all lengths here. */
  radius: number
  /** From one particle to the next. */
  stride: number
  /** How many particles can be corners of triangles. */
  max_anchors: number
}

interface Grid {
  points: Point[]
  /** The numbers of those points that are corners of triangles. */
  anchors: Set<number>
}

/** Nothing for a shape in which no particle finds room, or whose picture the device can't bend. */
export function fillShape(
  outline: readonly Point[],
  { radius, stride, max_anchors }: FillOptions,
): ElasticShape | undefined {
  const picture = boxAround(outline)
  const thickness = Math.min(picture.width, picture.height)
  if (thickness < MIN_THICKNESS) return undefined
  // Particles give way under their weight: as large as its picture, a body would sink into the ground.
  const rim = widen(outline, picture, radius / 2)
  const box = boxAround(rim)
  const { width, height } = box
  const rows = fillRows(rim, box, stride)
  if (!rows.length) return undefined
  const half = max_anchors / 2
  let spacing = Math.max(1, Math.ceil(Math.sqrt((width * height) / half) / stride))
  let gridAnchors = pickAnchors(rows, spacing)
  while (gridAnchors.size > half) {
    spacing += 1
    if (spacing * stride > Math.max(width, height)) return undefined
    gridAnchors = pickAnchors(rows, spacing)
  }
  const grid = { points: rows.flat(), anchors: gridAnchors }
  const { points, anchors } = addRim(grid, rim, radius, max_anchors)
  const triangles = anchors.size === points.length ? [] : connect(points, anchors, stride)
  return { points, triangles, thickness }
}

/** The point is the middle. */
type Box = Point & Size

function boxAround(points: readonly Point[]): Box {
  const xs = points.map(({ x }) => x)
  const ys = points.map(({ y }) => y)
  const [left, right] = [Math.min(...xs), Math.max(...xs)]
  const [top, bottom] = [Math.min(...ys), Math.max(...ys)]
  return { x: (left + right) / 2, y: (top + bottom) / 2, width: right - left, height: bottom - top }
}

const widen = (points: readonly Point[], box: Box, margin: number): Point[] =>
  points.map(({ x, y }) => ({
    x: x + (2 * margin * (x - box.x)) / box.width,
    y: y + (2 * margin * (y - box.y)) / box.height,
  }))

/** Rows lie as far from one side as from the other: a body with more particles on one side would lean. */
function fillRows(rim: readonly Point[], box: Box, stride: number): Point[][] {
  const columns = placesAround(box.x, box.width, stride)
  // Points on the rim belong to the body, too.
  const border = widen(rim, box, MIN_THICKNESS)
  return placesAround(box.y, box.height, stride)
    .map((y) => columns.map((x) => ({ x, y })).filter((point) => isInside(border, point)))
    .filter((row) => row.length)
}

function placesAround(middle: number, length: number, stride: number): number[] {
  const steps = Math.floor(length / stride)
  return Array.from({ length: steps + 1 }, (_, index) => middle + (index - steps / 2) * stride)
}

/** By their numbers: one at every crossing of so many rows and columns, and at the ends of these rows. */
function pickAnchors(rows: readonly Point[][], spacing: number): Set<number> {
  const isPicked = (index: number, { length }: readonly unknown[]) =>
    index % spacing === 0 || index === length - 1
  const anchors = new Set<number>()
  let first = 0
  rows.forEach((row, y) => {
    row.forEach((_, x) => {
      if (isPicked(y, rows) && isPicked(x, row)) anchors.add(first + x)
    })
    first += row.length
  })
  return anchors
}

/** Whether the outline runs around the point. That of a rough picture may cross itself. */
function isInside(outline: readonly Point[], { x, y }: Point): boolean {
  let from = outline[outline.length - 1]!
  let turns = 0
  for (const to of outline) {
    const isAbove = from.y <= y
    if (isAbove !== to.y <= y) {
      const crossing = from.x + ((y - from.y) / (to.y - from.y)) * (to.x - from.x)
      if (crossing > x) turns += isAbove ? 1 : -1
    }
    from = to
  }
  return turns !== 0
}

/** Points of the outline that keep away from all others. */
function addRim(grid: Grid, outline: readonly Point[], radius: number, max_anchors: number): Grid {
  const room = max_anchors / 2
  for (let step = Math.max(1, Math.floor(outline.length / room)); ; step++) {
    const points = [...grid.points]
    const anchors = new Set(grid.anchors)
    for (let index = 0; index < outline.length; index += step) {
      const point = outline[index]!
      const isFree = points.every(({ x, y }) => Math.hypot(x - point.x, y - point.y) >= radius)
      if (!isFree) continue
      anchors.add(points.length)
      points.push(point)
    }
    if (anchors.size <= max_anchors) return { points, anchors }
  }
}

function connect(points: readonly Point[], anchors: Set<number>, stride: number): Triangle[] {
  const triangles: Triangle[] = []
  const diagram = new b2VoronoiDiagram(anchors.size)
  for (const anchor of anchors) {
    const { x, y } = points[anchor]!
    diagram.AddGenerator(new b2Vec2(x, y), anchor, true)
  }
  diagram.Generate(stride / 2, 2 * stride)
  diagram.GetNodes((a, b, c) => triangles.push([a, b, c]))
  return triangles
}
