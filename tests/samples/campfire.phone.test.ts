import { expect, test } from 'vitest'

import type { PackagedWork } from '#work/records.ts'

import campfire from '../../samples/campfire.json'
import { playWork } from '../player/playWork.ts'
import { startServices } from '../services.ts'
import { tap, writeInto } from '../touch.ts'

const services = await startServices()

/** Each page lies above the one before, so that only the newest can be touched. */
async function sitDownAs(name: string) {
  const { document } = await playWork(campfire as unknown as PackagedWork, { services })
  const find = (selector: string) => document.querySelector(selector)!
  const page = () => find('.screen-view').textContent
  await writeInto(find('#INPUT_WIDGET_name input'), name)
  await tap(find('#NEW_BUTTON_WIDGET_sit'))
  await expect.poll(page).toContain('个人围着火')
  const say = async (words: string) => {
    await writeInto(find('#INPUT_WIDGET_words input'), words)
    await tap(find('#BUTTON_WIDGET_say'))
  }
  return { find, page, say }
}

test('friends at the fire hear each other, also after the services were gone', async () => {
  const ming = await sitDownAs('小明')
  const hong = await sitDownAs('小红')
  await expect.poll(ming.page).toContain('2 个人围着火')
  await hong.say('星星真亮')
  await tap(hong.find('#NEW_BUTTON_WIDGET_wood'))
  for (const { page } of [ming, hong]) {
    await expect.poll(page).toMatch(/小红：星星真亮.*小红 添了一根柴/)
  }

  await services.stop()
  for (const { page } of [ming, hong]) await expect.poll(page).toContain('路断了')
  await services.startAgain()
  for (const { page } of [ming, hong]) await expect.poll(page).toContain('2 个人围着火')
  await hong.say('还在吗？')
  await expect.poll(ming.page).toContain('小红：还在吗？')
})
