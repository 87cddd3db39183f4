import { BlockVisibility } from '../enumerations.ts'

interface Constraints {
  min: number
  max: number
  precision: number
  /** Whether values wrap around at the bounds. */
  mod: true | null
}

/** Reads "min,max,precision,mod"; what is missing sets no bound. */
export function parse_constraints(text: string): Constraints {
  const [min = '', max = '', precision = '', mod] = text.split(',')
  const read = (part: string, otherwise: number) => {
    const number = parseFloat(part)
    return Number.isNaN(number) ? otherwise : number
  }
  return {
    min: read(min, -Infinity),
    max: read(max, Infinity),
    precision: read(precision, 0),
    mod: mod === 'true' ? true : null,
  }
}

export const parse_visibility = (text: string | null): BlockVisibility | undefined =>
  Object.values(BlockVisibility).find((visibility) => visibility === text)
