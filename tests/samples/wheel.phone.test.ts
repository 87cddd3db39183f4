import { expect, test } from 'vitest'
import { cdp } from 'vitest/browser'

import wheel from '../../samples/wheel.json'
import type { PackagedWork } from '#work/records.ts'

import { playWork } from '../player/playWork.ts'
import { putFingerOn } from '../touch.ts'

test('the wheel stops at an option, also at one that was added', async () => {
  const { document, window } = await playWork(wheel as unknown as PackagedWork)
  const tap = async (text: string) => {
    const button = [...document.querySelectorAll('button')].find((one) => one.textContent === text)
    await (
      await putFingerOn(button!)
    )()
  }
  const options = () => [...document.querySelectorAll('svg text')].map((one) => one.textContent)
  expect(options()).toHaveLength(6)

  await tap('加上')
  await (
    await putFingerOn(document.querySelector('[placeholder="还想吃……"]')!)
  )()
  await cdp().send('Input.insertText', { text: '披萨' })
  await tap('加上')
  await expect.poll(options).toContain('披萨')
  expect(options()).toHaveLength(7)

  const { Math } = window as unknown as typeof globalThis
  Math.random = () => 0.99
  await tap('转一转')
  const turning = () => document.querySelector('#UNSAFE_EXTENSION_LUCKY_WHEEL_1 g')!.getAnimations()
  await expect.poll(turning).toHaveLength(1)
  turning()[0]!.finish()
  await expect
    .poll(() => document.getElementById('TEXT_WIDGET_answer')!.textContent)
    .toBe('今天吃披萨！')
})
