// Programs get every colour as "#" and eight digits, and the empty text for what is none.
import { hsvaToHex8, rgbaToHex8, toHex8Color, toHsva } from '#base/colours.ts'

export const getColorHex = toHex8Color

/** Red, green and blue from 0 to 255, alpha from 0 to 100. */
export const getColorRgba = rgbaToHex8

/** Hue in degrees, the others from 0 to 100. */
export const getColorHsva = hsvaToHex8

/** Takes a colour apart into what getColorHsva makes it of; the empty list for what is none. */
export function hexToHsva(colour: unknown): number[] {
  try {
    return toHsva(colour)
  } catch (error) {
    console.error('hexToHsv error', error)
    return []
  }
}
