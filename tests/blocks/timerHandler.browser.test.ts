import { afterEach, expect, test, vi } from 'vitest'

import { TimerHandler } from '#blocks/timerHandler.ts'

afterEach(() => {
  vi.useRealTimers()
})

test('timers are pending until they have run or are cancelled', () => {
  vi.useFakeTimers()
  const handler = new TimerHandler()
  const ran = vi.fn<() => void>()
  window.setTimeout(ran, 10)
  const second = window.setTimeout(ran, 20)
  window.setTimeout(ran, 30, true)
  expect(handler.timers).toHaveLength(2)
  vi.advanceTimersByTime(10)
  expect(ran).toHaveBeenCalledOnce()
  expect(handler.timers).toEqual([second])
  window.clearTimeout(second)
  expect(handler.is_empty()).toBe(true)
})
