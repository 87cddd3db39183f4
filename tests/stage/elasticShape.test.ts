/*
 * Checks the mesh that fillShape builds from a closed outline against a limit on the number of
 * movable points. With few anchors the triangles must stay within the budget and still cover most
 * of the ball. With 409 the triangle list is empty, and with 5 the result is undefined.
 */
import { expect, test } from 'vitest'

import { fillShape } from '#stage/physics/elasticShape.ts'

/** A ball of 200 units. */
const outline = Array.from({ length: 120 }, (_, index) => ({
  x: 10 * Math.cos((index * Math.PI) / 60),
  y: 10 * Math.sin((index * Math.PI) / 60),
}))
const options = { radius: 1.2, stride: 1.8 }

test.each([25, 101])('a device that can move %d points bends the whole picture', (max_anchors) => {
  const { points, triangles } = fillShape(outline, { ...options, max_anchors })!
  expect(new Set(triangles.flat()).size).toBeLessThanOrEqual(max_anchors)
  expect(triangles.length).toBeLessThanOrEqual(2 * max_anchors)
  // Each triangle holds three indices into points, and half the absolute cross product gives its
  // area whatever its winding. The circle measures about 314, so the sum must exceed about 267.
  const area = triangles.reduce((sum, corners) => {
    const [a, b, c] = corners.map((corner) => points[corner]!)
    return sum + Math.abs((b!.x - a!.x) * (c!.y - a!.y) - (b!.y - a!.y) * (c!.x - a!.x)) / 2
  }, 0)
  expect(area / (Math.PI * 100)).toBeGreaterThan(0.85)
})

test('the particles’ own triangles do where each can be a corner; a weak device has no body', () => {
  expect(fillShape(outline, { ...options, max_anchors: 409 })?.triangles).toEqual([])
  expect(fillShape(outline, { ...options, max_anchors: 5 })).toBe(undefined)
})

test('a bent line is filled itself, not the bowl that it makes', () => {
  const side = (radius: number) =>
    Array.from({ length: 80 }, (_, index) => ({
      // Outlines run along pixels.
      x: Math.round(10 * radius * Math.cos(index / 20)) / 10,
      y: Math.round(10 * radius * Math.sin(index / 20)) / 10,
    }))
  // The inner arc is reversed so that the outline runs out along one side and back along the
  // other, closing a band about 0.6 wide. A point nearer than 23 to the centre would lie in the
  // hollow.
  const bow = [...side(25), ...side(24.4).reverse()]
  const { points } = fillShape(bow, { ...options, max_anchors: 409 })!
  expect(points.filter(({ x, y }) => Math.hypot(x, y) < 23)).toEqual([])
})
