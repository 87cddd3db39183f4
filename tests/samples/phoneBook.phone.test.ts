import { expect, test } from 'vitest'

import type { PackagedWork } from '#work/records.ts'

import phoneBook from '../../samples/phoneBook.json'
import { DESKTOP, playWork } from '../player/playWork.ts'
import { tap } from '../touch.ts'

test('grandmother calls her daughter, and somebody from the contacts', async () => {
  const { document } = await playWork(phoneBook as unknown as PackagedWork, {
    userAgent: DESKTOP,
  })
  const callPage = () => document.querySelector<HTMLElement>('.emulator-call')!
  const face = (index: number) => document.getElementById(`IMAGE_WIDGET_face${index}`)!
  const hint = () => document.getElementById('TEXT_WIDGET_hint')!.textContent
  const hangUp = async () => {
    await tap(callPage().querySelector('button')!)
    await expect.poll(() => callPage().checkVisibility({ visibilityProperty: true })).toBe(false)
  }

  await tap(face(0))
  await expect.poll(() => callPage().textContent).toContain('139 0000 0001')
  await expect.poll(hint).toBe('正在打给女儿')
  await hangUp()
  await expect.poll(hint).toBe('刚和女儿通过电话')

  await tap(face(3))
  await tap(document.querySelector('.emulator-contacts li:nth-child(5) button')!)
  await expect.poll(() => document.getElementById('TEXT_WIDGET_name3')!.textContent).toBe('外公')
  await expect.poll(() => face(3).querySelector('img')!.src).toContain('image/svg')
  await expect
    .poll(() =>
      document.querySelector('.emulator-contacts')!.checkVisibility({ visibilityProperty: true }),
    )
    .toBe(false)
  await tap(face(3))
  await expect.poll(() => callPage().textContent).toContain('123 4567 8905')
})
