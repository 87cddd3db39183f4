import { expect, test } from 'vitest'

import type { PackagedWork } from '#work/records.ts'

import bee from '../../samples/bee.json'
import { playWork } from '../player/playWork.ts'
import { tap } from '../touch.ts'

test('the bee flies to where the phone leans, and brings honey', async () => {
  const { document, window } = await playWork({
    ...(bee as unknown as PackagedWork),
    shouldOpenEmulator: true,
  })
  const middleOf = (id: string) => {
    const { left, top, width, height } = document.getElementById(id)!.getBoundingClientRect()
    return { x: left + width / 2, y: top + height / 2 }
  }
  await tap(document.getElementById('NEW_BUTTON_WIDGET_start')!)

  // Leans towards the flower, wherever it is.
  const steer = setInterval(() => {
    const flower = middleOf('IMAGE_WIDGET_flower')
    const insect = middleOf('IMAGE_WIDGET_bee')
    const pull = (from: number, to: number) => Math.max(-6, Math.min(6, (to - from) / 8))
    const accelerometerUpdate = {
      x: -pull(insect.x, flower.x),
      y: pull(insect.y, flower.y),
      z: 9,
    }
    window.postMessage({ type: 'EMULATOR', data: { accelerometerUpdate } }, '/')
  }, 30)
  // The bee may bring honey twice between two looks.
  const honey = () =>
    Number(document.getElementById('TEXT_WIDGET_honey')!.textContent?.replace('花蜜 ', ''))
  await expect.poll(honey).toBeGreaterThanOrEqual(2)
  clearInterval(steer)
})
