import Color from 'color'
import { expect, test } from 'vitest'

import { hsvaToHex8, toCssColor, toHex8Color, toHsl, toHsva } from '#base/colours.ts'

const STEPS = [0, 1, 50, 127, 128, 200, 254, 255]
const colours = STEPS.flatMap((r) => STEPS.flatMap((g) => STEPS.map((b) => Color.rgb(r, g, b))))

const rounded = (values: number[]) => values.map((value) => Number(value.toFixed(9)))

test('colours are taken apart and put together as the library for all models does it', () => {
  for (const colour of colours) {
    const hex = colour.hex()
    const [h = 0, s = 0, v = 0] = colour.hsv().array()
    expect(rounded(toHsva(hex))).toEqual(rounded([h, s, v, 100]))
    expect(hsvaToHex8(h, s, v, 100)).toBe(colour.hexa())
    const [hue = 0, saturation = 0, lightness = 0] = colour.hsl().array()
    expect(rounded(toHsl(hex)!)).toEqual(rounded([hue, saturation / 100, lightness / 100]))
  }
})

test.each([
  'tan',
  '#abc8',
  'rgb(10%, 20%, 30%)',
  'rgba(1, 2, 3, 0.4)',
  'hsl(200, 50%, 40%)',
  'hsla(-20, 100%, 90%, 0.3)',
  'hwb(300, 20%, 30%)',
  'hwb(30, 80%, 70%)',
])('%s is read as that library reads it', (text) => {
  expect(toCssColor(text)).toBe(Color(text).rgb().string())
  expect(toHex8Color(text)).toBe(Color(text).hexa())
})
