import { choosePalette, createColourFinder, type Colours } from './palette.ts'

/** The same picture with at most so many colours. */
export function reduceColours(picture: ImageData, most: number): ImageData {
  const { data } = picture
  const pixels = new Uint32Array(data.buffer, data.byteOffset, data.length / 4)
  if (hasFewColours(pixels, most)) return picture
  const isClear = pixels.some((pixel) => pixel >>> 24 === 0)
  // Clear pixels need a place of their own.
  return dither(picture, choosePalette(data, isClear ? most - 1 : most))
}

function hasFewColours(pixels: Uint32Array, most: number): boolean {
  const found = new Set<number>()
  return pixels.every((pixel) => found.add(pixel).size <= most)
}

/** Errors below this are left alone: else each plain surface would get a few dots. */
const SMALLEST_ERROR = 1.5

/**
 * Draws with these colours alone. What a pixel's new colour lacks goes to its neighbours (Floyd and
 * Steinberg's way), so that from afar the colours mix to the old ones.
 */
function dither({ data, width, height }: ImageData, palette: Colours): ImageData {
  const findColour = createColourFinder(palette)
  const inks = Uint8ClampedArray.from(palette, (value, index) =>
    (index & 3) === 3 ? value : (value * 255) / palette[index | 3]!,
  )
  const result = new ImageData(width, height)
  // A pixel more at both ends, which nobody reads.
  let errors = new Float32Array((width + 2) * 4)
  let errorsBelow = new Float32Array(errors.length)
  const wanted = new Float32Array(4)
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const pixel = (y * width + x) * 4
      const alpha = data[pixel + 3]!
      if (alpha === 0) continue
      const at = (x + 1) * 4
      for (let channel = 0; channel < 4; channel++) {
        const value = channel < 3 ? (data[pixel + channel]! * alpha) / 255 : alpha
        wanted[channel] = Math.min(255, Math.max(0, value + errors[at + channel]!))
      }
      const place = findColour(wanted) * 4
      for (let channel = 0; channel < 4; channel++) {
        result.data[pixel + channel] = inks[place + channel]!
        const error = wanted[channel]! - palette[place + channel]!
        if (Math.abs(error) < SMALLEST_ERROR) continue
        errors[at + 4 + channel]! += (error * 7) / 16
        errorsBelow[at - 4 + channel]! += (error * 3) / 16
        errorsBelow[at + channel]! += (error * 5) / 16
        errorsBelow[at + 4 + channel]! += error / 16
      }
    }
    ;[errors, errorsBelow] = [errorsBelow, errors]
    errorsBelow.fill(0)
  }
  return result
}
