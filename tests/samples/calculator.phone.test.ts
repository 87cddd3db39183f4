import { expect, test } from 'vitest'

import type { PackagedWork } from '#work/records.ts'

import work from '../../samples/calculator.json'
import { playWork } from '../player/playWork.ts'
import { tap } from '../touch.ts'

test('the calculator is right to the last digit', async () => {
  const { document, log } = await playWork(work as unknown as PackagedWork)
  const press = async (keys: string) => {
    for (const key of keys.split(' ')) {
      const button = [...document.querySelectorAll('button')].find((one) => one.innerText === key)
      await tap(button!)
    }
  }
  const shown = (name: string) => document.getElementById(`TEXT_WIDGET_${name}`)!.innerText

  for (const [keys, result] of [
    ['0 . 1 + 0 . 2 =', '0.3'],
    ['1 ÷ 3 =', '0.3333333333333'],
    ['× 3 =', '1'],
    ['8 × 5 % =', '0.4'],
    ['4 ÷ 0 =', '不能除以 0'],
    ['1 2 退格 − 3 × 2 =', '-4'],
  ] as const) {
    await press(keys)
    await expect.poll(() => shown('number')).toBe(result)
  }
  expect(shown('tape').split('\n')).toEqual(['8 × 0.05 = 0.4', '4 ÷ 0 = 不能除以 0', '-2 × 2 = -4'])
  expect(log.filter(({ type }) => type !== 'log')).toEqual([])
})
