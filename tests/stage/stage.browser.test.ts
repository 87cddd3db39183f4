import { afterEach, expect, test } from 'vitest'

import { addActor, closeStages, colourAt, openStage } from './openStage.ts'

afterEach(closeStages)

test('an actor shows where it stands, with y up', async () => {
  const stage = await openStage({ width: 200, height: 100 })
  const actor = await addActor(stage, 'A', { picture: [['red', 'blue']], position: [30, 20] })
  expect(colourAt(stage, 25, 20)).toBe('#ff0000ff')
  expect(colourAt(stage, 35, 20)).toBe('#0000ffff')
  expect(colourAt(stage, 30, -20)).toBe('#000000ff')
  expect(actor.hit_test(30, 20)).toBe(true)
})
