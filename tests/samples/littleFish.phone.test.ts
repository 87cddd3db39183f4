import { expect, test } from 'vitest'
import { commands } from 'vitest/browser'

import type * as Operations from '#player/operations.ts'
import type { PackagedWork } from '#work/records.ts'

import littleFish from '../../samples/littleFish.json'
import { playWork } from '../player/playWork.ts'
import { moveFingerTo, putFingerAt, tap } from '../touch.ts'

const SHRIMPS = [1, 2, 3].map((number) => `ACTOR_WIDGET_虾米${number}`)

async function dive() {
  const work = littleFish as unknown as PackagedWork
  const played = await playWork({ ...work, blockCode: `window.Tovi = Tovi\n${work.blockCode}` })
  return { ...played, ...(played.window as unknown as { Tovi: typeof Operations }).Tovi }
}

test('the little fish swims to the finger, and eats the shrimps on its way', async () => {
  const { document, getActor } = await dive()
  const start = document.getElementById('NEW_BUTTON_WIDGET_start')!
  let lift = () => Promise.resolve<unknown>(undefined)
  const hunt = async () => {
    // At first, and whenever it has met bigger ones.
    if (start.checkVisibility({ visibilityProperty: true })) {
      await lift()
      await commands.tapAt(180, 360)
      lift = await putFingerAt(180, 300)
    }
    const shrimp = SHRIMPS.map((id) => getActor(id)!).find(
      (actor) => actor.get_visible() && Math.abs(actor.get_position().x) < 340,
    )
    const { x, y } = shrimp?.get_position() ?? { x: 0, y: 0 }
    await moveFingerTo(180 + x / 2, 320 - y / 2)
    return Number(document.getElementById('TEXT_WIDGET_score')!.textContent)
  }
  await expect.poll(hunt, { interval: 30 }).toBeGreaterThan(0)
  await lift()
})

test('the crab opens the album, and waits when one comes back', async () => {
  const { document, getActor } = await dive()
  for (let visit = 0; visit < 2; visit++) {
    await expect.poll(() => getActor('ACTOR_WIDGET_crab')?.get_current_style()).toBeTruthy()
    await commands.tapAt(305, 600)
    await expect.poll(() => document.getElementById('TEXT_WIDGET_虾米')?.textContent).toContain('×')
    await tap(document.getElementById('NEW_BUTTON_WIDGET_back')!)
    await expect.poll(() => document.querySelector('canvas')).toBeTruthy()
  }
})
