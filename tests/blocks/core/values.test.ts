import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { Color, hsv_to_rgb, rgb_to_hsv, rgba_to_hex } from '#blocks/core/util/colour.ts'
import { parse_constraints } from '#blocks/core/util/storedAttributes.ts'
import { TU } from '#blocks/tamber.ts'

const { base, is } = TU

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('records merge at every depth, and neither of them changes', () => {
  const fill = new Color('#ff0000')
  const theme = { colours: { a: { fill } }, list: [1, 2] }
  const merged = base.merge_deep(theme, { colours: { b: [7] }, list: [3], none: null })
  expect(merged).toEqual({ colours: { a: { fill }, b: { 0: 7 } }, list: [3, 2], none: null })
  expect(String(merged.colours.a.fill)).toBe('rgba(255, 0, 0, 1)')
  expect(theme.list).toEqual([1, 2])
  expect(merged.colours.a.fill.set('#00ff00')).toBe(true)
  expect([merged.colours.a.fill, fill].map(String)).toEqual([
    'rgba(0, 255, 0, 1)',
    'rgba(255, 0, 0, 1)',
  ])
})

test('calls soon after the last one, or after the beginning, are dropped', () => {
  const run = vi.fn()
  const throttled = base.throttle(run, 200)
  for (const pause of [100, 150, 50, 150]) {
    vi.advanceTimersByTime(pause)
    throttled(pause)
  }
  expect(run.mock.calls).toEqual([[150], [150]])
})

test('the last of several calls runs once they have stopped', () => {
  const run = vi.fn()
  const debounced = base.debounce(run, 50)
  for (const call of [1, 2, 3]) {
    vi.advanceTimersByTime(10)
    debounced(call)
  }
  vi.advanceTimersByTime(49)
  expect(run).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  expect(run.mock.calls).toEqual([[3]])
})

test.each([
  ['#abc', 'rgba(170, 187, 204, 1)'],
  ['0xFF000080', `rgba(255, 0, 0, ${128 / 255})`],
  ['rgb(1, 2, 3, .5)', 'rgba(1, 2, 3, 0.5)'],
  [' (1,2,3) ', 'rgba(1, 2, 3, 1)'],
  ['rgb(256, 0, 0)', 'rgba(7, 7, 7, 1)'],
  ['rgba(0, 0, 0, 1.5)', 'rgba(7, 7, 7, 1)'],
  ['red', 'rgba(7, 7, 7, 1)'],
])('set to %j a grey becomes %s', (text, result) => {
  const colour = new Color('#070707')
  colour.set(text)
  expect(colour.toString()).toBe(result)
})

test('colours come back from hue, saturation and brightness', () => {
  for (const rgb of [
    [255, 0, 0],
    [255, 255, 0],
    [0, 255, 0],
    [0, 255, 255],
    [0, 0, 255],
    [255, 0, 255],
    [128, 64, 0],
    [255, 255, 255],
  ] as const) {
    expect(hsv_to_rgb(rgb_to_hsv(rgb[0], rgb[1], rgb[2]))).toEqual(rgb)
  }
  expect(hsv_to_rgb({ h: 360, s: 100, v: 100 })).toEqual([255, 0, 0])
  expect(rgba_to_hex({ r: 255, g: 0, b: 0, a: 0.5 })).toBe('#ff00007f')
})

test.each([
  ['0,100,,true', { min: 0, max: 100, precision: 0, mod: true }],
  [',,,', { min: -Infinity, max: Infinity, precision: 0, mod: null }],
])('the stored constraints %j', (text, constraints) => {
  expect(parse_constraints(text)).toEqual(constraints)
})

const IPAD =
  'Mozilla/5.0 (iPad; CPU OS 13_3 like Mac OS X) AppleWebKit/605.1.15 Version/13.0 Mobile Safari/604.1'
const IPHONE =
  'Mozilla/5.0 (iPhone; CPU iPhone OS 16_0 like Mac OS X) AppleWebKit/605.1 Mobile/15E148'
const PHONE =
  'Mozilla/5.0 (Linux; Android 13; Pixel 6) AppleWebKit/537.36 Chrome/120.0 Mobile Safari/537.36'
const TABLET =
  'Mozilla/5.0 (Linux; Android 9; SM-T510) AppleWebKit/537.36 Chrome/120.0 Safari/537.36'
test.each([
  [IPAD, { mobile: false, ios: true, ipad: true, android: false }],
  [IPHONE, { mobile: true, ios: true, ipad: false, android: false }],
  [PHONE, { mobile: true, ios: false, ipad: false, android: true }],
  [TABLET, { mobile: false, ios: false, ipad: false, android: true }],
])('%s', (userAgent, tests) => {
  vi.stubGlobal('navigator', { userAgent, platform: '' })
  expect({ mobile: is.mobile(), ios: is.ios(), ipad: is.ipad(), android: is.android() }).toEqual(
    tests,
  )
  expect([is.ipad('>=13'), is.ipad('<13'), is.iphone(16), is.android('>9')]).toEqual([
    tests.ipad,
    false,
    userAgent === IPHONE,
    userAgent === PHONE,
  ])
})
