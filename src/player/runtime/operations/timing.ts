// Stop watches, each under a key of the program's own. They run on whatever screen is shown.
import { clampNumber } from '#base/numbers.ts'
import { toNumber } from '#base/values.ts'

interface Timer {
  /** In milliseconds since the epoch, moved on by the time that the timer stood still. */
  startedAt: number
  stoppedAt?: number
}

const timers = new Map<unknown, Timer>()

export function startTiming(key: unknown): void {
  const timer = timers.get(key)
  const now = Date.now()
  if (!timer) timers.set(key, { startedAt: now })
  else if (timer.stoppedAt !== undefined) {
    timers.set(key, { startedAt: timer.startedAt + now - timer.stoppedAt })
  }
}

export function stopTiming(key: unknown): void {
  const timer = timers.get(key)
  if (timer && timer.stoppedAt === undefined) timer.stoppedAt = Date.now()
}

/** A running timer goes on from 0. */
export function resetTiming(key: unknown): void {
  const timer = timers.get(key)
  if (!timer) return
  if (timer.stoppedAt === undefined) timer.startedAt = Date.now()
  else timers.delete(key)
}

/** In seconds. */
export function getTimingValue(key: unknown): number {
  const timer = timers.get(key)
  return timer ? ((timer.stoppedAt ?? Date.now()) - timer.startedAt) / 1000 : 0
}

export const getTimingStringValue = (key: unknown, digits: unknown = 2): string =>
  getTimingValue(key).toFixed(clampNumber(toNumber(digits) || 0, 0, 100))

export const getTimingFixedValue = (key: unknown, digits?: unknown): number =>
  Number(getTimingStringValue(key, digits))
