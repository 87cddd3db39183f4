import { expect, test } from 'vitest'

import type { PackagedWork } from '#work/records.ts'

import work from '../../samples/calculator.json'
import { playWork } from '../player/playWork.ts'
import { putFingerOn, tap } from '../touch.ts'

async function playCalculator() {
  const { document, log } = await playWork(work as unknown as PackagedWork)
  return {
    log,
    keyOf: (key: string) =>
      [...document.querySelectorAll('button')].find((one) => one.innerText === key)!,
    shown: (name: string) => document.getElementById(`TEXT_WIDGET_${name}`)!.innerText,
  }
}

test('the calculator is right to the last digit', async () => {
  const { keyOf, shown, log } = await playCalculator()
  const press = async (keys: string) => {
    for (const key of keys.split(' ')) await tap(keyOf(key))
  }

  for (const [keys, result] of [
    ['0 . 1 + 0 . 2 =', '0.3'],
    ['1 ÷ 3 =', '0.3333333333333'],
    ['× 3 =', '1'],
    ['2 0 0 − 1 5 % =', '170'],
    ['1 2 3 4 5 6 7 8 9 0 1 2 3 4 5 + . 5 =', '123456789012346'],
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

test('two thumbs type, each key going down before the last one is up', async () => {
  const { keyOf, shown } = await playCalculator()
  let liftLast: (() => Promise<unknown>) | undefined
  for (const [index, key] of ['7', '8', '9', '4', '5'].entries()) {
    const lift = await putFingerOn(keyOf(key), index % 2)
    await liftLast?.()
    liftLast = lift
  }
  await liftLast?.()
  await expect.poll(() => shown('number')).toBe('78945')
})
