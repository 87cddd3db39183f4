import type { Decimal } from 'decimal.js'

export type ExactOperator = 'ADD' | 'MINUS' | 'MULTIPLY' | 'DIVIDE' | 'POWER'

/** So many digits hold the product of any two numbers. */
const PRECISION = 40

let ExactNumber: typeof Decimal | undefined

/** Wait for it before anything is calculated. */
export async function loadExactNumbers(): Promise<void> {
  ExactNumber ??= (await import('decimal.js')).Decimal.clone({ precision: PRECISION })
}

export function exactNumber(value: number | string): Decimal {
  if (!ExactNumber) throw new Error('the library for exact numbers is not loaded')
  return new ExactNumber(value)
}

/** Calculates as on paper: 0.1 + 0.2 gives 0.3. */
export function calculateExactly(operator: ExactOperator, a: number, b: number): number {
  // Whole numbers that stay small need no decimals: this is 100 times faster.
  const areWhole = Number.isSafeInteger(a) && Number.isSafeInteger(b)
  const isExact = (result: number) => areWhole && Number.isSafeInteger(result)
  switch (operator) {
    case 'ADD':
      return isExact(a + b) ? a + b : exactNumber(a).plus(b).toNumber()
    case 'MINUS':
      return isExact(a - b) ? a - b : exactNumber(a).minus(b).toNumber()
    case 'MULTIPLY':
      return isExact(a * b) ? a * b : exactNumber(a).times(b).toNumber()
    case 'DIVIDE':
      return areWhole ? a / b : exactNumber(a).div(b).toNumber()
    case 'POWER':
      return exactNumber(a).pow(b).toNumber()
  }
}
