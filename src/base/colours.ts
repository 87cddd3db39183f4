// The only file that asks the colour library: it reads missing values as black and throws on "".
import Color, { type ColorInstance } from 'color'

import { toNumber } from './values.ts'

export const MUTED_TEXT_COLOR = '#B3B3B3'
export const TRANSPARENT_COLOR = 'transparent'

/** CSS text for a stored colour; nothing when it is missing or unreadable. Safe while drawing. */
export function toCssColor(colour: unknown): string | undefined {
  // Works store this form, and every change of a widget draws it anew: the browser can read it itself.
  if (typeof colour === 'string' && HEX_COLOR.test(colour)) return colour
  return readColor(colour)?.rgb().string()
}

const HEX_COLOR = /^#([\da-f]{6}|[\da-f]{8})$/i

/** The same with the colour's opacity multiplied by the factor. */
export const fadeColor = (colour: unknown, factor: number): string | undefined =>
  readColor(colour)
    ?.rgb()
    .fade(1 - factor)
    .string()

/** The same with this opacity in place of the colour's own. */
export const withOpacity = (colour: unknown, opacity: number): string | undefined =>
  readColor(colour)?.rgb().alpha(opacity).string()

/** CSS text for a colour; what can't be read comes back as it was, with a console error. */
export function formatColor<T>(colour: T): T | string {
  const text = toCssColor(colour)
  if (text === undefined) console.error('formatColor error', colour)
  return text ?? colour
}

export const isValidColor = (value: unknown): value is string => readColor(value) !== undefined

/** The form in which works store colours and programs get them: #RRGGBBAA. */
export const colorToHex8 = (colour: ColorInstance): string => colour.hexa()

/** The empty text for what is no colour. */
export function toHex8Color(value: unknown): string {
  const colour = readColor(value)
  return colour ? colorToHex8(colour) : ''
}

/** Red, green and blue from 0 to 255, alpha from 0 to 100; the empty text without four finite numbers. */
export const rgbaToHex8 = (...components: Components): string => componentsToHex8('rgb', components)

/** Hue in degrees, the others from 0 to 100; the empty text without four finite numbers. */
export const hsvaToHex8 = (...components: Components): string => componentsToHex8('hsv', components)

/** Hue from 0 to 360, saturation, value and alpha from 0 to 100; throws for what is no colour. */
export function toHsva(value: unknown): [number, number, number, number] {
  const colour = mustReadColor(value)
  const [hue = 0, saturation = 0, brightness = 0] = colour.hsv().array()
  return [hue, saturation, brightness, colour.alpha() * 100]
}

export const isTransparentColor = (text: unknown): boolean =>
  text === '#00000000' || text === 'rgba(0,0,0,0)' || text === 'transparent'

export const isWhiteColor = (colour: unknown): boolean => mustReadColor(colour).hex() === '#FFFFFF'

export const isLightColor = (colour: unknown): boolean => mustReadColor(colour).lightness() > 85.7

/** Ratio 0 leaves the colour, 1 makes it black; gives #RRGGBB. */
export const darkenColor = (colour: unknown, ratio: number): string =>
  mustReadColor(colour).darken(ratio).hex()

/** Red, green and blue from 0 to 255; nothing for what is no colour. */
export function toRgbBytes(colour: unknown): [number, number, number] | undefined {
  const rgb = readColor(colour)?.rgb().round().array()
  return rgb && [rgb[0] ?? 0, rgb[1] ?? 0, rgb[2] ?? 0]
}

/** Hue in degrees, saturation and lightness from 0 to 1; nothing for what is no colour. */
export function toHsl(colour: unknown): [number, number, number] | undefined {
  const hsl = readColor(colour)?.hsl().array()
  return hsl && [hsl[0] ?? 0, (hsl[1] ?? 0) / 100, (hsl[2] ?? 0) / 100]
}

/** The other way round: gives #RRGGBB. */
export const hslToHex = ([hue, saturation, lightness]: readonly [number, number, number]): string =>
  Color.hsl(hue, saturation * 100, lightness * 100).hex()

type Fields = Partial<Record<'r' | 'g' | 'b' | 'a' | 'h' | 's' | 'l' | 'v', number | string>>

/** The record itself when all that was typed into the colour picker's fields is numbers. */
export function validateColorFields<T extends Fields>(fields: T): T | false {
  const isValid = (['r', 'g', 'b', 'a', 'h', 's', 'l', 'v'] as const).every((name) => {
    const value = fields[name]
    if (!value || !Number.isNaN(Number(value))) return true
    return (name === 's' || name === 'l') && /^\d+%$/.test(String(value))
  })
  return isValid && fields
}

export interface ColorPickerState {
  /** "transparent" for a black that can't be seen. */
  hex: string
  rgb: { r: number; g: number; b: number; a: number }
  hsl: { h: number; s: number; l: number; a: number }
  hsv: { h: number; s: number; v: number; a: number }
  oldHue: number
  source: string | undefined
}

/** A grey has no hue of its own: it keeps the given one, so that the picker's slider stays. */
export function toColorPickerState(
  record: Fields & { HEX?: string; source?: string },
  hue?: number,
): ColorPickerState {
  const colour = record.HEX ? mustReadColor(record.HEX) : colourOfFields(record)
  const a = colour.alpha()
  const [r = 0, g = 0, b = 0] = colour.rgb().round().array()
  const [hslHue = 0, hslSaturation = 0, lightness = 0] = colour.hsl().array()
  const [hsvHue = 0, hsvSaturation = 0, brightness = 0] = colour.hsv().array()
  const keptHue = hslSaturation === 0 ? (hue ?? 0) : undefined
  const hsl = { h: keptHue ?? hslHue, s: hslSaturation / 100, l: lightness / 100, a }
  return {
    hex: colorToHex8(colour) === '#00000000' ? 'transparent' : colour.hex().toLowerCase(),
    rgb: { r, g, b, a },
    hsl,
    hsv: { h: keptHue ?? hsvHue, s: hsvSaturation / 100, v: brightness / 100, a },
    oldHue: Number(record.h ?? hue ?? hsl.h),
    source: record.source,
  }
}

function readColor(value: unknown): ColorInstance | undefined {
  if (typeof value !== 'string') return undefined
  try {
    return Color(value)
  } catch {
    return undefined
  }
}

function mustReadColor(value: unknown): ColorInstance {
  const colour = readColor(value)
  if (!colour) throw new Error(`${String(value)} is no colour`)
  return colour
}

type Components = [first: unknown, second: unknown, third: unknown, alpha: unknown]

function componentsToHex8(model: 'rgb' | 'hsv', components: Components): string {
  const [first, second, third, alpha] = components.map(toNumber) as [number, number, number, number]
  if (!Number.isFinite(first + second + third + alpha)) return ''
  return colorToHex8(Color[model](first, second, third).alpha(alpha / 100))
}

function colourOfFields({ r, g, b, h, s, v, a }: Fields): ColorInstance {
  const colour =
    r === undefined && g === undefined && b === undefined
      ? Color.hsv(Number(h ?? 0), toPercent(s), toPercent(v))
      : Color.rgb(Number(r ?? 0), Number(g ?? 0), Number(b ?? 0))
  return colour.alpha(Number(a ?? 1))
}

/** What is above 1 counts as a percentage, up to 1 as a fraction. */
function toPercent(value: number | string = 0): number {
  const number = parseFloat(String(value))
  return number > 1 || String(value).endsWith('%') ? number : number * 100
}
