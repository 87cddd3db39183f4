import { expect, test } from 'vitest'

import type { PackagedWork } from '#work/records.ts'

import kaleidoscope from '../../samples/kaleidoscope.json'
import { playWork } from '../player/playWork.ts'
import { moveFingerTo, putFingerAt, tap } from '../touch.ts'

test('a stroke becomes a flower, which is still there after a look at the wall', async () => {
  const { document } = await playWork(kaleidoscope as unknown as PackagedWork)
  /** How many of the twelve mirrors show colour at that distance and direction from the middle. */
  const countPetals = (distance: number, degrees: number) => {
    const context = document.querySelector('canvas')?.getContext('2d')
    const angles = [0, 60, 120, 180, 240, 300].flatMap((turn) => [turn + degrees, turn - degrees])
    return angles.filter((angle) => {
      const x = 360 + distance * Math.cos((angle * Math.PI) / 180)
      const y = 470 - distance * Math.sin((angle * Math.PI) / 180)
      const [red = 0, green = 0, blue = 0] = context?.getImageData(x, y, 1, 1).data ?? []
      return Math.max(red, green, blue) > 150
    }).length
  }
  await expect.poll(() => document.querySelector('canvas')?.width).toBe(720)
  const lift = await putFingerAt(230, 235)
  await expect.poll(() => countPetals(100, 0)).toBe(12)
  expect(countPetals(200, 0)).toBe(0)
  await moveFingerTo(310, 235)
  await expect.poll(() => countPetals(200, 0)).toBe(12)
  await lift()

  const tapOn = async (id: string) => {
    await expect.poll(() => document.getElementById(id)).toBeTruthy()
    await tap(document.getElementById(id)!)
  }
  await tapOn('BUTTON_WIDGET_hang')
  await tapOn('NEW_BUTTON_WIDGET_on')
  await expect.poll(() => countPetals(200, 0)).toBe(12)
  await tapOn('BUTTON_WIDGET_clear')
  await expect.poll(() => countPetals(200, 0)).toBe(0)
})
