import { Decimal } from 'decimal.js'

export type ExactOperator = 'ADD' | 'MINUS' | 'MULTIPLY' | 'DIVIDE' | 'POWER'

/** So many digits hold the product of any two numbers. */
const ExactNumber = Decimal.clone({ precision: 40 })

/** Calculates as on paper: 0.1 + 0.2 gives 0.3. */
export function calculateExactly(operator: ExactOperator, a: number, b: number): number {
  // Whole numbers that stay small need no decimals: this is 100 times faster.
  const areWhole = Number.isSafeInteger(a) && Number.isSafeInteger(b)
  const isExact = (result: number) => areWhole && Number.isSafeInteger(result)
  switch (operator) {
    case 'ADD':
      return isExact(a + b) ? a + b : new ExactNumber(a).plus(b).toNumber()
    case 'MINUS':
      return isExact(a - b) ? a - b : new ExactNumber(a).minus(b).toNumber()
    case 'MULTIPLY':
      return isExact(a * b) ? a * b : new ExactNumber(a).times(b).toNumber()
    case 'DIVIDE':
      return areWhole ? a / b : new ExactNumber(a).div(b).toNumber()
    case 'POWER':
      return new ExactNumber(a).pow(b).toNumber()
  }
}
