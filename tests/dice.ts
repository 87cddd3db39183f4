/** Gives a number below the limit. */
export type Dice = (limit: number) => number

/** Small whole numbers below the limit, the same for the same seed. */
export function makeDice(seed: number): Dice {
  // Seeds side by side would begin alike.
  let state = (seed * 7919) % 2147483647
  return (limit) => {
    state = (state * 48271) % 2147483647
    return state % limit
  }
}

/** Those that a test tries. While you build, ask for more of them, and others: VITE_RUNS=1000 VITE_SEED=5000 */
export function seeds(count: number): number[] {
  const { VITE_RUNS = count, VITE_SEED = 1 } = import.meta.env
  return Array.from({ length: Number(VITE_RUNS) }, (_, index) => Number(VITE_SEED) + index)
}
