/** To the nearest whole number, halves up: 2.5 gives 3, -2.5 gives -2, and -0.5 a plain 0. */
export const roundHalfUp = (value: number): number => Math.round(value) + 0

/** To the next whole number up, leaving out the noise of a calculation: 35.00000000000001 gives 35. */
export const roundUp = (value: number): number => Math.ceil(value - 1e-6) + 0

export const roundToTwoDecimals = (value: number): number => Math.round(value * 100) / 100

/** With the bounds the wrong way round it gives the upper one. */
export const clampNumber = (value: number, min: number, max: number): number =>
  Math.min(max, Math.max(value, min))

/** Keyboards of many languages type digits of their own: ١٢٫٥, ۱۲, १२ and １２. */
export const toPlainDigits = (text: string): string =>
  text.replace(/\p{Nd}/gu, plainDigit).replace('٫', '.')

/** All scripts have their ten digits in a row. */
function plainDigit(digit: string): string {
  const code = digit.codePointAt(0)!
  let zero = code
  while (/\p{Nd}/u.test(String.fromCodePoint(zero - 1))) zero--
  return String((code - zero) % 10)
}
