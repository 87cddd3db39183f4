/** Gives a number below the limit. */
export type Dice = (limit: number) => number

/** Small whole numbers below the limit, the same for the same seed. */
export function make_dice(seed: number): Dice {
  let state = seed
  return (limit) => {
    state = (state * 48271) % 2147483647
    return state % limit
  }
}
