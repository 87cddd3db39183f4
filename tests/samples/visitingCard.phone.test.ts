import { expect, test } from 'vitest'

import type { PackagedWork } from '#work/records.ts'

import visitingCard from '../../samples/visitingCard.json'
import { playWork, SHELL } from '../player/playWork.ts'
import { tap, writeInto } from '../touch.ts'

test('the card that a new name is written on can be read from a photo of it', async () => {
  const { document, window } = await playWork(visitingCard as unknown as PackagedWork, {
    userAgent: SHELL,
  })
  const tapButton = async (text: string) => {
    const find = () =>
      [...document.querySelectorAll('button')].find((one) => one.textContent === text)
    await expect.poll(find, { message: text }).toBeTruthy()
    // Buttons of a dialog stand still only when it has grown.
    await Promise.all(document.getAnimations().map(({ finished }) => finished))
    await tap(find()!)
  }
  const dialog = () => document.getElementById('TOVI_PLAYER_DIALOG')?.textContent
  const code = () => document.querySelector<HTMLImageElement>('#IMAGE_WIDGET_code img')!.src
  await expect.poll(code).toContain('image/png')
  const firstCode = code()

  await tapButton('改一改')
  await expect.poll(dialog).toContain('你叫什么名字？')
  await writeInto(document.getElementById('TOVI_PLAYER_DIALOG_INPUT')!, '王小明')
  await tapButton('确定')
  await expect.poll(dialog).toContain('你的电话是多少？')
  await tapButton('取消')
  await expect.poll(code).not.toBe(firstCode)

  const camera = { getPicture: (chosen: (address: string) => void) => chosen(code()) }
  Object.defineProperty(window.navigator, 'camera', { value: camera })
  await expect.poll(dialog).toBeUndefined()
  await tapButton('收名片')
  // The first photo waits for the large part that reads codes.
  await expect.poll(dialog, { timeout: 60_000 }).toBe('收到一张名片王小明\n138 0000 0000好')
})
