import { expect, test, vi } from 'vitest'

import {
  darkenColor,
  fadeColor,
  formatColor,
  hsvaToHex8,
  isLightColor,
  isValidColor,
  rgbaToHex8,
  toColorPickerState,
  toCssColor,
  toHex8Color,
  toHsva,
  validateColorFields,
} from '#base/colours.ts'

test.each([undefined, null, 0, '', 'no colour', 'constructor', {}, ['red']])(
  'a view that is given %o as colour draws without one',
  (value) => {
    expect(isValidColor(value)).toBe(false)
    expect(toHex8Color(value)).toBe('')
    expect(toCssColor(value)).toBeUndefined()
    expect(fadeColor(value, 0.5)).toBeUndefined()
  },
)

test('an unreadable colour comes back as it was, and the console tells', () => {
  const error = vi.spyOn(console, 'error').mockReturnValue()
  expect(formatColor('nope')).toBe('nope')
  expect(error).toHaveBeenCalledWith('formatColor error', 'nope')
  error.mockRestore()
})

test.each([
  ['red', '#FF0000FF'],
  ['rgba(0, 0, 0, 0.5)', '#00000080'],
  ['#12345681', '#12345681'],
  ['transparent', '#00000000'],
])('%s is stored as %s', (colour, stored) => {
  expect(toHex8Color(colour)).toBe(stored)
})

test('colours are built from components and taken apart again', () => {
  expect(rgbaToHex8(255, 0, 0, 100)).toBe('#FF0000FF')
  expect(rgbaToHex8('10', 0, 0, 0)).toBe('#0A000000')
  expect(rgbaToHex8(Infinity, 0, 0, 100)).toBe('')
  expect(rgbaToHex8(undefined, 0, 0, 100)).toBe('')
  expect(rgbaToHex8({}, 0, 0, 100)).toBe('')
  expect(hsvaToHex8(120, 100, 100, 100)).toBe('#00FF00FF')
  expect(toHsva('#00FF00FF')).toEqual([120, 100, 100, 100])
  expect(() => toHsva('')).toThrow('no colour')
})

test('fading multiplies the opacity, darkening the lightness', () => {
  expect(fadeColor('#ff000080', 0.5)).toMatch(/^rgba\(255, 0, 0, 0\.25/)
  expect(darkenColor('#ff0000', 0.3)).toBe('#B30000')
  expect([isLightColor('#dbdbdb'), isLightColor('#dadada')]).toEqual([true, false])
})

test("the colour picker's fields accept numbers, and percentages for saturation and lightness", () => {
  const typed = { s: '50%', l: 40, r: '' }
  expect(validateColorFields(typed)).toBe(typed)
  expect(validateColorFields({ r: 10, g: 'x' })).toBe(false)
  expect(validateColorFields({ v: '50%' })).toBe(false)
})

test('a grey keeps the hue that the colour picker had', () => {
  const grey = toColorPickerState({ r: 128, g: 128, b: 128, source: 'rgb' }, 200)
  expect(grey).toMatchObject({ hex: '#808080', hsl: { h: 200 }, hsv: { h: 200 }, source: 'rgb' })
  expect(toColorPickerState({ h: 120, s: 100, v: 1, a: 0.5 })).toMatchObject({
    hex: '#00ff00',
    rgb: { r: 0, g: 255, b: 0, a: 0.5 },
    hsv: { h: 120, s: 1, v: 1 },
    oldHue: 120,
  })
  expect(toColorPickerState({ HEX: '#00000000' }).hex).toBe('transparent')
})
