import { b2Vec2 } from '@box2d/core'
import { b2VoronoiDiagram } from '@box2d/particles/dist/particle/b2_voronoi_diagram.js'

import type { Point } from '../geometry.ts'
import { split_convex } from '../textures/convexSplit.ts'

/** Its corners are numbers of particles. */
export type Triangle = readonly [number, number, number]

/** Where the particles of an elastic body lie, and the triangles between which its picture bends. */
export interface ElasticShape {
  points: Point[]
  /** None where every particle can be a corner: then the particles' own triangles do. */
  triangles: Triangle[]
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
  const pieces: Point[][] = []
  split_convex(outline, pieces)
  const box = boxAround(outline)
  const [width, height] = [box.right - box.left, box.bottom - box.top]
  const half = max_anchors / 2
  let spacing = Math.max(1, Math.ceil(Math.sqrt((width * height) / half) / stride))
  let grid = fillGrid(pieces, box, stride, spacing)
  while (grid.anchors.size > half) {
    spacing += 1
    if (spacing * stride > Math.max(width, height)) return undefined
    grid = fillGrid(pieces, box, stride, spacing)
  }
  if (!grid.points.length) return undefined
  const { points, anchors } = addRim(grid, outline, radius, max_anchors)
  const triangles = anchors.size === points.length ? [] : connect(points, anchors, stride)
  return { points, triangles }
}

interface Box {
  left: number
  top: number
  right: number
  bottom: number
}

function boxAround(points: readonly Point[]): Box {
  const xs = points.map(({ x }) => x)
  const ys = points.map(({ y }) => y)
  return {
    left: Math.min(...xs),
    top: Math.min(...ys),
    right: Math.max(...xs),
    bottom: Math.max(...ys),
  }
}

/** Each row begins half a stride inside the shape. The first and the last of a row are anchors. */
function fillGrid(pieces: Point[][], box: Box, stride: number, spacing: number): Grid {
  const points: Point[] = []
  const anchors = new Set<number>()
  const isInside = (point: Point) => pieces.some((piece) => isInConvex(piece, point))
  let row = 0
  for (let y = Math.floor(box.top / stride) * stride; y < box.bottom; y += stride) {
    if (anchors.size) row += 1
    const hasAnchors = row % spacing === 0 || y + stride >= box.bottom
    let column = 0
    let hasEntered = false
    for (
      let x = Math.floor(box.left / stride) * stride;
      x < box.right;
      x += hasEntered ? stride : 1
    ) {
      if (hasEntered) column += 1
      if (!isInside({ x, y })) continue
      if (!hasEntered) x += stride / 2
      hasEntered = true
      if (hasAnchors && column % spacing === 0) anchors.add(points.length)
      points.push({ x, y })
    }
    if (hasAnchors && hasEntered) anchors.add(points.length - 1)
  }
  return { points, anchors }
}

function isInConvex(polygon: readonly Point[], { x, y }: Point): boolean {
  let side = 0
  return polygon.every((from, index) => {
    const to = polygon[(index + 1) % polygon.length]!
    const turn = Math.sign((to.x - from.x) * (y - from.y) - (to.y - from.y) * (x - from.x))
    side ||= turn
    return !turn || turn === side
  })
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
