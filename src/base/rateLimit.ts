import throttle from 'lodash/throttle.js'

/** Runs the function at once, then at most once in each wait, with the newest arguments. */
export const rateLimit = <Arguments extends unknown[]>(
  run: (...args: Arguments) => void,
  waitMs: number,
): ((...args: Arguments) => void) => throttle(run, waitMs)
