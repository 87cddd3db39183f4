import { beforeEach, expect, test } from 'vitest'

import type { PackagedWork } from '#work/records.ts'

import phoneBook from '../../samples/phoneBook.json'
import { DESKTOP, playWork } from '../player/playWork.ts'
import { tap } from '../touch.ts'

beforeEach(() => localStorage.clear())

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

test('an older tab calls nobody whom it has not shown', async () => {
  const open = async () => {
    const { document } = await playWork(phoneBook as unknown as PackagedWork, {
      userAgent: DESKTOP,
    })
    const face = document.getElementById('IMAGE_WIDGET_face3')!
    const name = () => document.getElementById('TEXT_WIDGET_name3')!.textContent
    return { document, face, name }
  }
  const older = await open()
  const newer = await open()
  await tap(newer.face)
  const contact = () => newer.document.querySelector('.emulator-contacts li:nth-child(5) button')
  await expect.poll(contact).toBeTruthy()
  await tap(contact()!)
  await expect.poll(newer.name).toBe('外公')
  newer.document.defaultView!.frameElement!.remove()

  await tap(older.face)
  await expect.poll(older.name).toBe('外公')
  await tap(older.face)
  const hint = () => older.document.getElementById('TEXT_WIDGET_hint')!.textContent
  await expect.poll(hint).toBe('正在打给外公')
})
