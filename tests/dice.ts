/** Gives a whole number from 0 to below the limit. */
export type Dice = (limit: number) => number

/** Gives the same numbers for the same seed. */
export function makeDice(seed: number): Dice {
  // Seeds side by side would begin alike.
  let state = (seed * 7919) % 2147483647
  return (limit) => {
    state = (state * 48271) % 2147483647
    return state % limit
  }
}

/** The seeds that a test tries. While you build, ask for more, and for others: VITE_RUNS=1000 VITE_SEED=5000 */
export function seeds(count: number): number[] {
  const { VITE_RUNS = count, VITE_SEED = 1 } = import.meta.env
  return Array.from({ length: Number(VITE_RUNS) }, (_, index) => Number(VITE_SEED) + index)
}
