import { expect, test } from 'vitest'

import { AffineTransform } from '#stage/effects/affineTransform.ts'

test('a map takes its three points to the given ones, and others along', () => {
  const [a, b, c] = [
    { x: 10, y: 20 },
    { x: 60, y: 20 },
    { x: 10, y: 90 },
  ] as const
  // A quarter turn at twice the size.
  const turn = ({ x, y }: { x: number; y: number }) => ({ x: 7 - 2 * y, y: 2 * x - 3 })
  const map = new AffineTransform([a, turn(a)], [b, turn(b)], [c, turn(c)])
  for (const point of [a, b, c, { x: -5, y: 33 }]) expect(map.transform(point)).toEqual(turn(point))
})
