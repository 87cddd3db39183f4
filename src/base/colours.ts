import colorString from 'color-string'

import { hslToRgb, hsvToRgb, hwbToRgb, rgbToHsl, rgbToHsv, type Three } from './colourModels.ts'
import { clampNumber } from './numbers.ts'
import { toNumber } from './values.ts'

export const MUTED_TEXT_COLOR = '#B3B3B3'
export const TRANSPARENT_COLOR = 'transparent'

/** CSS text for a stored colour; nothing when it is missing or unreadable. Safe while drawing. */
export const toCssColor = (colour: unknown): string | undefined =>
  isHexColor(colour) ? colour : cssOf(readColor(colour))

/** Works store this form. The browser can read it itself, and drawing a screen asks for many. */
const isHexColor = (colour: unknown): colour is string =>
  typeof colour === 'string' && /^#([\da-f]{6}|[\da-f]{8})$/i.test(colour)

/** The same with the colour's opacity multiplied by the factor. */
export function fadeColor(value: unknown, factor: number): string | undefined {
  const colour = readColor(value)
  return cssOf(colour && { ...colour, alpha: colour.alpha * factor })
}

/** The same with this opacity in place of the colour's own. */
export function withOpacity(value: unknown, opacity: number): string | undefined {
  const colour = readColor(value)
  return cssOf(colour && { ...colour, alpha: opacity })
}

/** CSS text for a colour; what can't be read comes back as it was, with a console error. */
export function formatColor<T>(colour: T): T | string {
  const text = toCssColor(colour)
  if (text === undefined) console.error('formatColor error', colour)
  return text ?? colour
}

export const isValidColor = (value: unknown): value is string =>
  isHexColor(value) || readColor(value) !== undefined

/** The form in which works store colours and programs get them: #RRGGBBAA. The empty text for what is none. */
export function toHex8Color(value: unknown): string {
  const colour = readColor(value)
  return colour ? hex8Of(colour) : ''
}

/** Red, green and blue from 0 to 255, alpha from 0 to 100; the empty text without four finite numbers. */
export const rgbaToHex8 = (...components: Components): string =>
  componentsToHex8(components, (...rgb) => rgb)

/** Hue in degrees, the others from 0 to 100; the empty text without four finite numbers. */
export const hsvaToHex8 = (...components: Components): string =>
  componentsToHex8(components, hsvToRgb)

/** Hue from 0 to 360, saturation, value and alpha from 0 to 100; throws for what is no colour. */
export function toHsva(value: unknown): [number, number, number, number] {
  const { rgb, alpha } = mustReadColor(value)
  return [...rgbToHsv(rgb), alpha * 100]
}

export const isTransparentColor = (text: unknown): boolean =>
  text === '#00000000' || text === 'rgba(0,0,0,0)' || text === 'transparent'

export const isWhiteColor = (colour: unknown): boolean =>
  isHexColor(colour) ? /^#ffffff/i.test(colour) : hexOf(mustReadColor(colour).rgb) === '#FFFFFF'

export const isLightColor = (colour: unknown): boolean =>
  rgbToHsl(mustReadColor(colour).rgb)[2] > 85.7

/** Ratio 0 leaves the colour, 1 makes it black; gives #RRGGBB. */
export function darkenColor(colour: unknown, ratio: number): string {
  const [hue, saturation, lightness] = rgbToHsl(mustReadColor(colour).rgb)
  return hexOf(hslToRgb(hue, saturation, lightness * (1 - ratio)))
}

/** Red, green and blue from 0 to 255; nothing for what is no colour. */
export const toRgbBytes = (colour: unknown): Three | undefined =>
  readColor(colour)?.rgb.map(Math.round) as Three | undefined

/** Hue in degrees, saturation and lightness from 0 to 1; nothing for what is no colour. */
export function toHsl(value: unknown): Three | undefined {
  const colour = readColor(value)
  if (!colour) return undefined
  const [hue, saturation, lightness] = rgbToHsl(colour.rgb)
  return [hue, saturation / 100, lightness / 100]
}

/** The other way round: gives #RRGGBB. */
export const hslToHex = ([hue, saturation, lightness]: Readonly<Three>): string =>
  hexOf(hslToRgb(hue, saturation * 100, lightness * 100))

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
  const a = colour.alpha
  const [r, g, b] = colour.rgb.map(Math.round) as Three
  const [hslHue, hslSaturation, lightness] = rgbToHsl(colour.rgb)
  const [hsvHue, hsvSaturation, brightness] = rgbToHsv(colour.rgb)
  const keptHue = hslSaturation === 0 ? (hue ?? 0) : undefined
  const hsl = { h: keptHue ?? hslHue, s: hslSaturation / 100, l: lightness / 100, a }
  return {
    hex: hex8Of(colour) === '#00000000' ? 'transparent' : hexOf(colour.rgb).toLowerCase(),
    rgb: { r, g, b, a },
    hsl,
    hsv: { h: keptHue ?? hsvHue, s: hsvSaturation / 100, v: brightness / 100, a },
    oldHue: Number(record.h ?? hue ?? hsl.h),
    source: record.source,
  }
}

interface Colour {
  /** Each from 0 to 255. */
  rgb: Three
  /** From 0 to 1. */
  alpha: number
}

function readColor(value: unknown): Colour | undefined {
  const read = typeof value === 'string' ? colorString.get(value) : null
  if (!read) return undefined
  const [first = 0, second = 0, third = 0, alpha = 1] = read.value
  const toRgb = { rgb: (...rgb: Three) => rgb, hsl: hslToRgb, hwb: hwbToRgb }
  return { rgb: toRgb[read.model](first, second, third), alpha }
}

function mustReadColor(value: unknown): Colour {
  const colour = readColor(value)
  if (!colour) throw new Error(`${String(value)} is no colour`)
  return colour
}

type Components = [first: unknown, second: unknown, third: unknown, alpha: unknown]

function componentsToHex8(components: Components, toRgb: (...components: Three) => Three): string {
  const [first, second, third, alpha] = components.map(toNumber) as [number, number, number, number]
  if (!Number.isFinite(first + second + third + alpha)) return ''
  return hex8Of({ rgb: toRgb(first, second, third), alpha: alpha / 100 })
}

function colourOfFields({ r, g, b, h, s, v, a }: Fields): Colour {
  const rgb: Three =
    r === undefined && g === undefined && b === undefined
      ? hsvToRgb(Number(h ?? 0), toPercent(s), toPercent(v))
      : [Number(r ?? 0), Number(g ?? 0), Number(b ?? 0)]
  return { rgb, alpha: clampNumber(Number(a ?? 1), 0, 1) }
}

/** What is above 1 counts as a percentage, up to 1 as a fraction. */
function toPercent(value: number | string = 0): number {
  const number = parseFloat(String(value))
  return number > 1 || String(value).endsWith('%') ? number : number * 100
}

const cssOf = (colour: Colour | undefined): string | undefined =>
  (colour && colorString.to.rgb(...colour.rgb, colour.alpha)) ?? undefined

const hexOf = (bytes: number[]): string =>
  '#' + bytes.map((byte) => toHexByte(Math.round(clampNumber(byte, 0, 255)))).join('')

const toHexByte = (byte: number) => byte.toString(16).padStart(2, '0').toUpperCase()

const hex8Of = ({ rgb, alpha }: Colour): string => hexOf([...rgb, alpha * 255])
