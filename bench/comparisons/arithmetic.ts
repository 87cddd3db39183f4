/*
 * Times 100,000 calls of `mathOperation` against plain operators. Both go through `callAll`, and
 * the exact numbers are loaded before the clock starts.
 */
import { mathOperation } from '#player/operations.ts'
import { loadExactNumbers } from '#player/runtime/exactMath.ts'

import { timed, type Comparison } from '../comparison.ts'

const CALLS = 100_000

const OPERATORS = ['ADD', 'MINUS', 'MULTIPLY', 'DIVIDE']

function calculate(operator: string, a: number, b: number): number {
  if (operator === 'ADD') return a + b
  if (operator === 'MINUS') return a - b
  return operator === 'MULTIPLY' ? a * b : a / b
}

function callAll(call: typeof mathOperation) {
  return timed(() => {
    let sum = 0
    for (let index = 0; index < CALLS; index++) {
      // Index 6, for example, picks MULTIPLY and adds 6 * 7 = 42.
      sum += Number(call(OPERATORS[index % 4]!, index % 1000, 7))
    }
    // Written with `!` so that NaN fails too, which `sum <= 0` would let pass.
    if (!(sum > 0)) throw new Error(`wrong sum ${sum}`)
  })
}

export const arithmetic: Comparison = {
  what: `${CALLS.toLocaleString('en')} exact sums of small whole numbers`,
  against: "the browser's own arithmetic",
  wanted: 5,
  async ours() {
    await loadExactNumbers()
    return callAll(mathOperation)
  },
  bare: () => callAll(calculate as typeof mathOperation),
}
