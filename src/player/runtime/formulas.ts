import type FormulaEvaluator from 'math-expression-evaluator'

import { calculateExactly, exactNumber, type ExactOperator } from './exactMath.ts'

/** The product of more whole numbers than this is too large for a number. */
const MAX_FACTORS = 170
const MAX_TERMS = 100_000

let evaluator: FormulaEvaluator | undefined

/** Wait for it, and for the exact numbers, before any formula is read. */
export async function loadFormulas(): Promise<void> {
  evaluator ??= makeExact(new (await import('math-expression-evaluator')).default())
}

/** The result of a written formula such as 1+2*(3-4) or sin30; not-a-number for any other text. */
export function evaluateFormula(formula: string): number {
  if (!evaluator) throw new Error('the library for formulas is not loaded')
  try {
    return evaluator.eval(formula.replace(/[\d.]+e[+-][\d.]+/g, writeOut))
  } catch {
    return NaN
  }
}

/** Only numbers as our own texts write them: "1e-7" is one, while "2e+1" means two times e, plus one. */
const writeOut = (text: string): string =>
  String(Number(text)) === text ? exactNumber(text).toFixed() : text

function makeExact(inexact: FormulaEvaluator): FormulaEvaluator {
  const { math, tokens } = inexact
  const { fact, sigma, Pi } = math
  // The evaluator tells its operators apart by these functions: both places hold the same ones.
  const operators = new Map<string, unknown>([
    ['+', (math.add = exactly('ADD'))],
    ['-', (math.sub = exactly('MINUS'))],
    ['*', (math.mul = exactly('MULTIPLY'))],
    ['/', (math.div = exactly('DIVIDE'))],
    // The library's own functions go on for as long as the formula's numbers say, or for ever: 23!!
    ['!', (math.fact = (n) => (n > MAX_FACTORS ? Infinity : fact(n)))],
    ['P', (math.P = (n, count) => productUpTo(Math.floor(n), Math.floor(count)))],
    ['C', (math.C = choose)],
    ['Sigma', (math.sigma = limited(sigma))],
    ['Pi', (math.Pi = limited(Pi))],
  ])
  for (const token of tokens) token.value = operators.get(token.token) ?? token.value
  return inexact

  function choose(n: number, count: number): number {
    const factors = Math.min(count, n - count)
    return factors > MAX_FACTORS ? Infinity : productUpTo(n, factors) / Number(fact(factors))
  }
}

const exactly = (operator: ExactOperator) => (a: number, b: number) =>
  calculateExactly(operator, a, b)

/** The largest factors alone make a product infinite, or zero. */
function productUpTo(last: number, count: number): number {
  let product = 1
  for (let less = Math.min(count - 1, MAX_FACTORS); less >= 0; less--) product *= last - less
  return product
}

type Series = FormulaEvaluator['math']['sigma']

const limited =
  (series: Series): Series =>
  (from, to, term) => {
    // Larger numbers don't grow by one.
    const isCountable = Math.max(Math.abs(from), Math.abs(to)) < Number.MAX_SAFE_INTEGER
    return isCountable && to - from < MAX_TERMS ? series(from, to, term) : NaN
  }
