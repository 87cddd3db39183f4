/*
 * Draws small pictures as rows of text and checks the steps that turn pixels into polygons:
 * tracing an outline, thinning it to corners and splitting a shape into convex parts. The
 * splitting gets points made here instead of a traced outline, so the two can fail apart. Areas
 * are the common measure, as they compare a polygon with a pixel count or with the sum of its
 * parts. Random shapes come from seeds, so a failing one can be built again.
 */
import { expect, test } from 'vitest'

import type { Point } from '#stage/geometry.ts'
import { split_convex } from '#stage/textures/convexSplit.ts'
import { find_corners, trace_outline } from '#stage/textures/outline.ts'
import { find_inner_points, sample_size, type Texels } from '#stage/textures/texels.ts'

import { makeDice, seeds } from '../dice.ts'

/** Every "#" is an opaque pixel. */
function texels(...rows: string[]): Texels {
  // An opaque mark sets just the top byte of the 32-bit pixel. Rows must be equally long, because
  // the width is taken from the first one.
  const pixels = Array.from(rows.join(''), (mark) => (mark === '#' ? 0xff000000 : 0))
  return { pixels: Uint32Array.from(pixels), width: rows[0]!.length, height: rows.length }
}

const trace = (
  { pixels, width, height }: Texels,
  ...rest: [Parameters<typeof trace_outline>[3]?]
) => trace_outline(pixels, width, height, ...rest).map(({ x, y }) => `${x},${y}`)

const block = (width: number, height: number) =>
  texels(...Array.from({ length: height }, () => '#'.repeat(width)))

/**
 * Distances are taken from pixel centres, and the radius is one less than half the size. For 30
 * that is 14, so column 0 stays empty and column 1 is the first with opaque pixels.
 */
const disc = (size: number) =>
  texels(
    ...Array.from({ length: size }, (_, y) =>
      Array.from({ length: size }, (_x, x) =>
        Math.hypot(x + 0.5 - size / 2, y + 0.5 - size / 2) < size / 2 - 1 ? '#' : '.',
      ).join(''),
    ),
  )

function area(polygon: readonly Point[]): number {
  // Shoelace sum: the modulo joins the last corner to the first. A square of side 2 from the
  // origin adds up to 0 + 4 + 4 + 0 = 8, so its area is 4. The absolute value makes the direction
  // of the points irrelevant.
  const twice = polygon.reduce((sum, { x, y }, index) => {
    const next = polygon[(index + 1) % polygon.length]!
    return sum + x * next.y - next.x * y
  }, 0)
  return Math.abs(twice) / 2
}

/**
 * The opaque pixels 2 and 3 reach from 2 to 4 in both directions. The row "mixed" lists the whole
 * way round, and a step of 3 picks its entries 0, 3 and 6.
 */
const square = texels('......', '......', '..##..', '..##..', '......')

test.each([
  ['vertex', { mode: 'vertex' }, ['2,3', '3,4', '4,3', '3,2']],
  ['step', { mode: 'step', step: 3 }, ['2,3', '4,4', '3,2']],
  ['mixed', { mode: 'mixed', step: 1 }, ['2,3', '2,4', '3,4', '4,4', '4,3', '4,2', '3,2', '2,2']],
] as const)('the outline of a square in the mode "%s"', (_, options, points) => {
  expect(trace(square, options)).toEqual(points)
})

test.each([
  ['nothing opaque', texels('....', '....')],
  ['opaque pixels among the first three only', texels('###....', '.......')],
  ['a block that has no outline from its fourth pixel on', block(2, 2)],
])('no outline: %s', (_, picture) => {
  expect(trace(picture)).toEqual([])
  expect(trace(picture, { mode: 'step', step: 5 })).toEqual([])
})

test.each([
  [texels('.....', '...#.', '..#..'), '4,1'],
  [texels('.....', '..#..', '...#.'), '3,1'],
])('a pixel that touches the shape at a corner only is left out', (picture, corner) => {
  // Four points are the corners of a single pixel. The expected corner belongs to the upper pixel
  // alone, so it tells which of the two was traced.
  const points = trace(picture, { mode: 'step', step: 1 })
  expect(points).toHaveLength(4)
  expect(points).toContain(corner)
})

test.each([
  ['a box has its own corners', block(30, 20), 4],
  ['a small ball stays round', disc(30), 12],
])('%s', (_, { pixels, width, height }, count) => {
  const outline = trace_outline(pixels, width, height, { mode: 'step' })
  const corners = find_corners(outline, 1)
  const opaque = pixels.filter(Boolean).length
  expect(corners).toHaveLength(count)
  // One digit of precision allows the area to differ from the count of opaque pixels by less than
  // 5 percent.
  expect(area(corners) / opaque).toBeCloseTo(1, 1)
})

test('inner points have opaque pixels on all four sides', () => {
  expect(find_inner_points(block(24, 24))).toEqual([{ x: 12, y: 12 }])
  expect(find_inner_points(block(12, 40))).toEqual([])
})

test('a photo is read in a smaller grid of the same shape', () => {
  const { width, height } = sample_size({ width: 4000, height: 3000 })
  expect(width * height).toBeLessThan(1_010_000)
  expect(width / height).toBeCloseTo(4 / 3, 2)
  // Sides are rounded up, so even a height of 0.2 leaves one row to read.
  expect(sample_size({ width: 96.4, height: 0.2 })).toEqual({ width: 97, height: 1 })
})

test('points in the middle of a side are no corners', () => {
  const points = [0, 1, 2].flatMap((x) => [{ x, y: 0 }])
  points.push({ x: 2, y: 1 }, { x: 2, y: 2 }, { x: 1, y: 2 }, { x: 0, y: 2 }, { x: 0, y: 1 })
  const groups: Point[][] = []
  split_convex(points, groups)
  expect(groups).toHaveLength(1)
  expect(groups[0]).toHaveLength(4)
})

test('convex parts cover random shapes without a gap', () => {
  for (const seed of seeds(100)) {
    const points = randomStar(seed)
    const groups: Point[][] = []
    split_convex(points, groups)
    const covered = groups.reduce((sum, group) => sum + area(group), 0)
    // Corners that hardly bend are left out.
    expect(covered / area(points), `seed ${seed}`).toBeCloseTo(1, 2)
  }
})

/** Corners at growing angles around a middle, near and far: never crosses itself. */
function randomStar(seed: number): Point[] {
  const roll = makeDice(seed)
  const random = () => roll(1000) / 1000
  const count = 5 + Math.floor(random() * 12)
  return Array.from({ length: count }, (_, index) => {
    // The random part shifts a corner by at most 0.8 of its slot, so the angles keep growing. With
    // 5 corners, neighbours are at most 1.8 slots or about 130 degrees apart, which keeps the
    // middle inside the shape.
    const angle = (2 * Math.PI * (index + 0.8 * random())) / count
    const distance = 20 + 80 * random()
    return { x: Math.cos(angle) * distance, y: Math.sin(angle) * distance }
  })
}
