import { expect, test } from 'vitest'

import type { PackagedWork } from '#work/records.ts'

import guestBook from '../../samples/guestBook.json'
import { playWork, type Played } from '../player/playWork.ts'
import { startServices } from '../services.ts'
import { tap, writeInto } from '../touch.ts'

const services = await startServices()

test('what one guest writes another one reads, also after the services were gone', async () => {
  const open = () => playWork(guestBook as unknown as PackagedWork, { services })
  const reader = await open()
  // Lies above the other page: only this one can be touched.
  const writer = await open()
  const page = ({ document }: Played) =>
    document.querySelector<HTMLElement>('.screen-view')!.innerText
  const find = async (selector: string) => {
    await expect.poll(() => writer.document.querySelector(selector)).toBeTruthy()
    return writer.document.querySelector(selector)!
  }
  await expect.poll(() => page(writer)).toContain('一百零三颗星星')

  await tap(await find('#NEW_BUTTON_WIDGET_write'))
  await writeInto(await find('#INPUT_WIDGET_words input'), '下雪了，真静')
  await tap(await find('#NEW_BUTTON_WIDGET_stamp2'))

  expect(page(reader)).not.toContain('正在重新连接')
  await services.stop()
  await expect.poll(() => page(reader)).toContain('正在重新连接')
  await tap(await find('#NEW_BUTTON_WIDGET_send'))
  await expect.poll(() => page(writer)).toContain('没寄出去')

  await services.startAgain()
  await tap(await find('#NEW_BUTTON_WIDGET_send'))
  await expect.poll(() => page(writer)).toMatch(/下雪了，真静\s*—— 路过的人/)
  await expect.poll(() => page(reader)).toMatch(/下雪了，真静\s*—— 路过的人/)
  expect(page(reader)).toContain('2 / 2')
})
