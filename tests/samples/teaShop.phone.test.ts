import { expect, test } from 'vitest'

import type { PackagedWork } from '#work/records.ts'

import teaShop from '../../samples/teaShop.json'
import { playWork } from '../player/playWork.ts'
import { moveFingerTo, putFingerOn, tap, writeInto } from '../touch.ts'

/** The pictures of buttons are data and need no network. */
const offline: typeof fetch = (input, init) =>
  typeof input === 'string' && input.startsWith('data:')
    ? fetch(input, init)
    : Promise.reject(new TypeError('offline'))

test('somebody mixes a cup of tea and has it wrapped', async () => {
  const { document } = await playWork(teaShop as unknown as PackagedWork, { fetch: offline })
  const screen = () => document.getElementById('rootPlayer')!.innerText
  const find = (id: string) => document.getElementById(id)!
  const tapOn = async (text: string) => {
    const named = () =>
      [...document.querySelectorAll('button, [role="radio"], [role="checkbox"]')].find(
        ({ textContent }) => textContent === text,
      )
    await expect.poll(named, { message: text }).toBeTruthy()
    await tap(named()!)
  }

  await tapOn('芋泥鲜奶')
  await tapOn('奶盖')
  await expect.poll(screen).toContain('¥ 19')
  await tap(find('SWITCH_WIDGET_ice'))
  await expect.poll(() => getComputedStyle(find('IMAGE_WIDGET_ice')).visibility).toBe('hidden')
  const { right, top } = find('SLIDER_WIDGET_sugar').getBoundingClientRect()
  const lift = await putFingerOn(find('SLIDER_WIDGET_sugar'))
  await moveFingerTo(right, top)
  await lift()
  await expect.poll(screen).toContain('糖度 100%')
  await tap(find('IMAGE_WIDGET_sip'))
  await expect.poll(screen).toContain('好喝')

  await tapOn('就这一杯')
  await tapOn('下单')
  await expect.poll(screen).toContain('留个名字')
  await writeInto(find('INPUT_WIDGET_name').querySelector('input')!, '小林')
  await expect.poll(() => find('TEXT_WIDGET_onBag').textContent).toBe('小林')
  await tap(find('date-picker-DATE_PICKER_WIDGET_fetch'))
  await tapOn('20')
  await tapOn('确定')
  await expect.poll(screen).toContain('2027年05月20日')

  await tapOn('下单')
  await expect.poll(screen).toContain('给 小林')
  for (const line of ['芋泥鲜奶，糖度 100%', '5月20日', '¥ 19', '没有网']) {
    await expect.poll(screen).toContain(line)
  }
})
