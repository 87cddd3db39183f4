import { expect, test } from 'vitest'

import { createLanes } from '#base/turns.ts'

test('so many run at a time, the others follow in their order, also after a failure', async () => {
  const inLane = createLanes(2)
  const ends: ((error?: Error) => void)[] = []
  const runs = [0, 1, 2, 3].map((index) =>
    inLane(
      () =>
        new Promise<number>((resolve, reject) => {
          ends.push((error) => (error ? reject(error) : resolve(index)))
        }),
    ),
  )
  expect(ends).toHaveLength(2)
  ends[1]!(new Error('lost'))
  await expect(runs[1]).rejects.toThrow('lost')
  await expect.poll(() => ends.length).toBe(3)
  ends[2]!()
  expect(await runs[2]).toBe(2)
  await expect.poll(() => ends.length).toBe(4)
})
