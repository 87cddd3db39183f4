/** Also with infinite bounds. */
export const clamp = (value: number, low: number, high: number): number =>
  Math.min(high, Math.max(low, value))

export const to_radians = (degrees: number): number => (degrees * Math.PI) / 180

/** A finite decimal number, as a number or as text with blanks around it; not "", "Infinity", "0x10". */
export const is_valid_number = (value: unknown): value is number | string =>
  /^\s*[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?\s*$/i.test(String(value)) &&
  Number.isFinite(Number(value))
