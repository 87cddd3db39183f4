import type { Color } from '#blocks/core/util/colour.ts'

/** The same colour, to be seen through. */
export function fade(colour: Color, alpha: number): string {
  // Blocks of one colour hold the same object: it must stay as it is.
  const copy = colour.clone()
  copy.a = alpha
  return String(copy)
}
