import { expect, test } from 'vitest'

import type { PackagedWork } from '#work/records.ts'

import wheel from '../../samples/wheel.json'
import { playWork } from '../player/playWork.ts'
import { tap, writeInto } from '../touch.ts'

test('the wheel stops at an option, also at one that was added', async () => {
  const { document, window } = await playWork(wheel as unknown as PackagedWork)
  const tapButton = (text: string) =>
    tap([...document.querySelectorAll('button')].find((one) => one.textContent === text)!)
  const options = () => [...document.querySelectorAll('svg text')].map((one) => one.textContent)
  expect(options()).toHaveLength(6)

  await tapButton('加上')
  await writeInto(document.querySelector('[placeholder="还想吃……"]')!, '披萨')
  await tapButton('加上')
  await expect.poll(options).toContain('披萨')
  expect(options()).toHaveLength(7)

  const { Math } = window as unknown as typeof globalThis
  Math.random = () => 0.99
  await tapButton('转一转')
  const turning = () => document.querySelector('#UNSAFE_EXTENSION_LUCKY_WHEEL_1 g')!.getAnimations()
  await expect.poll(turning).toHaveLength(1)
  // The slices get narrower on the way: it still stops at the one that it tells.
  await writeInto(document.querySelector('[placeholder="还想吃……"]')!, '面条')
  await tapButton('加上')
  await expect.poll(options).toHaveLength(8)
  for (const turn of turning()) turn.finish()
  await expect
    .poll(() => document.getElementById('NEW_BUTTON_WIDGET_answer')!.textContent)
    .toBe('今天吃披萨！')
  const top = (name: Element) => name.getBoundingClientRect().top
  const [highest] = [...document.querySelectorAll('svg text')].sort((a, b) => top(a) - top(b))
  expect(highest!.textContent).toBe('披萨')
})
