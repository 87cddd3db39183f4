// Hue in degrees, red, green and blue from 0 to 255, all others from 0 to 100. The library that knows every
// model takes as long to load as a quarter of the player, and nobody here needs more than these.
import { clampNumber } from './numbers.ts'

export type Three = [number, number, number]

export function rgbToHsv([red, green, blue]: Three): Three {
  const [r, g, b] = [red / 255, green / 255, blue / 255]
  const value = Math.max(r, g, b)
  const range = value - Math.min(r, g, b)
  if (!range) return [0, 0, value * 100]
  const part = (component: number) => (value - component) / 6 / range + 1 / 2
  const turn =
    value === r
      ? part(b) - part(g)
      : value === g
        ? 1 / 3 + part(r) - part(b)
        : 2 / 3 + part(g) - part(r)
  return [(turn * 360 + 360) % 360, (range / value) * 100, value * 100]
}

export function rgbToHsl(rgb: Three): Three {
  const [hue] = rgbToHsv(rgb)
  const most = Math.max(...rgb) / 255
  const least = Math.min(...rgb) / 255
  const lightness = (most + least) / 2
  const room = Math.min(lightness, 1 - lightness) * 2
  return [hue, room && ((most - least) / room) * 100, lightness * 100]
}

export function hsvToRgb(hue: number, saturation: number, value: number): Three {
  const most = (clampNumber(value, 0, 100) / 100) * 255
  const range = (most * clampNumber(saturation, 0, 100)) / 100
  const component = (shift: number) => {
    const sector = (((shift + hue / 60) % 6) + 6) % 6
    return most - range * clampNumber(Math.min(sector, 4 - sector), 0, 1)
  }
  return [component(5), component(3), component(1)]
}

export function hslToRgb(hue: number, saturation: number, lightness: number): Three {
  const value = lightness + (saturation * Math.min(lightness, 100 - lightness)) / 100
  return hsvToRgb(hue, value && 200 * (1 - lightness / value), value)
}

export function hwbToRgb(hue: number, white: number, black: number): Three {
  const excess = Math.max((white + black) / 100, 1)
  const value = 100 - black / excess
  return hsvToRgb(hue, value && 100 * (1 - white / excess / value), value)
}
