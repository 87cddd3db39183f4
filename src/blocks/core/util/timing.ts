import lodashDebounce from 'lodash/debounce.js'

/** Runs at most once in each wait, the first one included; calls in between are dropped. */
export function throttle<Arguments extends unknown[]>(
  run: (...args: Arguments) => void,
  wait_ms: number,
): (...args: Arguments) => void {
  let last = Date.now()
  return (...args) => {
    const now = Date.now()
    if (now - last < wait_ms) return
    last = now
    run(...args)
  }
}

/** Runs once the calls have stopped for the wait, with the arguments of the last one. */
export const debounce = <Arguments extends unknown[]>(
  run: (...args: Arguments) => void,
  wait_ms: number,
): ((...args: Arguments) => void) => lodashDebounce(run, wait_ms)
