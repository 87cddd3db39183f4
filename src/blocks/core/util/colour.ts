import { clamp } from './numbers.ts'

interface Rgba {
  r: number
  g: number
  b: number
  a: number
}

const FUNCTIONAL = /^(?:rgba?)?\s*\(\s*(\d+)\s*,\s*(\d+)\s*,\s*(\d+)\s*(?:,\s*(\d*\.?\d+)\s*)?\)$/

/** A colour with channels from 0 to 255 and an alpha from 0 to 1; opaque black unless told otherwise. */
export class Color {
  r = 0
  g = 0
  b = 0
  a = 1
  written: (Rgba & { text: string }) | undefined

  constructor(value?: unknown, fallback?: Color | string, warning?: string) {
    if (this.set(value) || fallback === undefined) return
    console.warn(
      warning ?? `Cannot init Color with ${String(value)}, using ${fallback.toString()}. `,
    )
    this.set(fallback)
  }

  /** False for a text that is no colour, which changes nothing. */
  set(value: unknown): boolean {
    if (value === undefined || value === null) return false
    const read = typeof value === 'string' ? this._parse(value) : (value as Rgba)
    if (read) this.copy(read)
    return read !== undefined
  }

  // Deep copies, as themes make them, have no private members.
  _parse(value: string): Rgba | undefined {
    const text = value.trim().toLowerCase()
    const parts = FUNCTIONAL.exec(text)
    if (parts) {
      const [r = 0, g = 0, b = 0, a = 1] = parts
        .slice(1)
        .map((part) => part && Number(part)) as number[]
      return Math.max(r, g, b) > 255 || a > 1 ? undefined : { r, g, b, a }
    }
    const hexa = this.normalize_hexa(text)
    if (!hexa) return undefined
    const [r = 0, g = 0, b = 0, a = 0] = hexa
      .match(/[\da-f]{2}/g)!
      .map((pair) => parseInt(pair, 16))
    return { r, g, b, a: a / 255 }
  }

  /** "#" and eight lower-case digits for any form of hex colour. */
  normalize_hexa(text: string): string | undefined {
    const digits = /^(?:#|0x)([\da-f]{3,4}|[\da-f]{6}|[\da-f]{8})$/i.exec(text)?.[1]?.toLowerCase()
    if (!digits) return undefined
    const pairs = digits.length < 6 ? digits.replace(/./g, '$&$&') : digits
    return `#${pairs.padEnd(8, 'f')}`
  }

  toString(): string {
    const { r, g, b, a, written } = this
    // Thousands of blocks share a few colours, and the browser knows a text again that it has had before.
    if (written?.r !== r || written.g !== g || written.b !== b || written.a !== a) {
      this.written = { r, g, b, a, text: `rgba(${r}, ${g}, ${b}, ${a})` }
    }
    return this.written!.text
  }
  clone(): Color {
    return new Color(this)
  }
  copy({ r, g, b, a }: Rgba): this {
    Object.assign(this, { r, g, b, a })
    return this
  }
  /** Lays the other colour over this one. */
  blend(top: Rgba): this {
    const a = 1 - (1 - this.a) * (1 - top.a)
    // Of two colours that can't be seen nothing is left to divide.
    const whole = a || 1
    const mix = (below: number, above: number) =>
      Math.round((above * top.a) / whole + (below * this.a * (1 - top.a)) / whole)
    return this.copy({ r: mix(this.r, top.r), g: mix(this.g, top.g), b: mix(this.b, top.b), a })
  }
  equals(other: unknown): boolean {
    const { r, g, b, a } = other instanceof Color ? other : new Color(other)
    return r === this.r && g === this.g && b === this.b && a === this.a
  }
}

export const darken = (colour: Color, amount: number, out = colour.clone()): Color =>
  out.copy(colour).blend({ r: 0, g: 0, b: 0, a: clamp(amount, 0, 1) })

/** Hue in degrees, saturation and brightness in percent. */
interface Hsv {
  h: number
  s: number
  v: number
}

export function rgb_to_hsv(red: number, green: number, blue: number): Hsv {
  const [r, g, b] = [red / 255, green / 255, blue / 255]
  const max = Math.max(r, g, b)
  const range = max - Math.min(r, g, b)
  let sextant = 0
  if (range === 0) sextant = 0
  else if (max === r) sextant = (g - b) / range + (g < b ? 6 : 0)
  else if (max === g) sextant = (b - r) / range + 2
  else sextant = (r - g) / range + 4
  const saturation = max === 0 ? 0 : range / max
  return {
    h: Math.round((360 * sextant) / 6),
    s: Math.round((1000 * saturation) / 10),
    v: Math.round((1000 * max) / 10),
  }
}

export function hsv_to_rgb({ h, s, v }: Hsv): [r: number, g: number, b: number] {
  const sextant = Math.floor((h / 360) * 6)
  const rest = (h / 360) * 6 - sextant
  const saturation = s / 100
  const high = v / 100
  const low = high * (1 - saturation)
  const falling = high * (1 - rest * saturation)
  const rising = high * (1 - (1 - rest) * saturation)
  // Red runs through these six values; green and blue follow by a third and two thirds.
  const wave = [high, falling, low, low, rising, high]
  const channel = (shift: number) => Math.round((wave[(sextant + shift) % 6] ?? 0) * 255)
  return [channel(0), channel(4), channel(2)]
}

export function hsva_to_rgba({ a, ...hsv }: Hsv & { a: number }): Rgba {
  const [r, g, b] = hsv_to_rgb(hsv)
  return { r, g, b, a }
}

export function rgba_to_hex({ r, g, b, a }: Rgba): string {
  const channels = a === 1 ? [r, g, b] : [r, g, b, Math.trunc(a * 255)]
  return `#${channels.map((channel) => channel.toString(16).padStart(2, '0')).join('')}`
}
