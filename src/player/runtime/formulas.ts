import FormulaEvaluator from 'math-expression-evaluator'

import { calculateExactly, type ExactOperator } from './exactMath.ts'

/** The result of a written formula such as 1+2*(3-4) or sin30; not-a-number for any other text. */
export function evaluateFormula(formula: string): number {
  evaluator ??= makeExactEvaluator()
  try {
    return evaluator.eval(formula)
  } catch {
    return NaN
  }
}

let evaluator: FormulaEvaluator | undefined

function makeExactEvaluator(): FormulaEvaluator {
  const exactEvaluator = new FormulaEvaluator()
  const { math, tokens } = exactEvaluator
  const { fact } = math
  // The evaluator tells its operators apart by these functions: both places hold the same ones.
  const operators = new Map<string, unknown>([
    ['+', (math.add = exactly('ADD'))],
    ['-', (math.sub = exactly('MINUS'))],
    ['*', (math.mul = exactly('MULTIPLY'))],
    ['/', (math.div = exactly('DIVIDE'))],
    // It multiplies one number after the other: 23!! would never end.
    ['!', (math.fact = (n) => (n > 170 ? Infinity : fact(n)))],
  ])
  for (const token of tokens) token.value = operators.get(token.token) ?? token.value
  return exactEvaluator
}

const exactly = (operator: ExactOperator) => (a: number, b: number) =>
  calculateExactly(operator, a, b)
