/** Below the length of a frame: a longer one would drop every second move of a drag. */
export const DRAG_RATE_LIMIT_INTERVAL = 10

/** Calls at once, then drops further calls until the interval is over. */
export function limit_rate<Args extends unknown[]>(
  handler: (...args: Args) => void,
  intervalMs: number,
): (...args: Args) => void {
  let last = -Infinity
  return (...args) => {
    const now = performance.now()
    if (now - last < intervalMs) return
    last = now
    handler(...args)
  }
}
