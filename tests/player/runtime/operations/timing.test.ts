/*
 * Checks on a fake clock that a named timer adds up its running spans only.
 */
import { afterEach, expect, test, vi } from 'vitest'

import { runProgram } from '../../openWork.ts'

afterEach(() => void vi.useRealTimers())

test('a timer leaves out the time that it stood still', () => {
  vi.useFakeTimers()
  const read = () => runProgram("return Tovi.getTimingValue('a')")
  const after = (ms: number, operation: string) => {
    vi.advanceTimersByTime(ms)
    runProgram(`Tovi.${operation}('a')`)
  }
  after(0, 'startTiming')
  after(2000, 'stopTiming')
  after(5000, 'startTiming')
  after(1005, 'startTiming')
  // Ran for 2000 and 1005 ms; starting it while it runs changes nothing.
  expect(read()).toBe(3.005)
  expect(runProgram("return Tovi.getTimingStringValue('a')")).toBe('3.00')
  expect(runProgram("return Tovi.getTimingFixedValue('a', 1)")).toBe(3)
  expect(runProgram("return Tovi.getTimingStringValue('a', 'x')")).toBe('3')

  after(0, 'resetTiming')
  // The reset left the timer running, so these 500 ms count.
  after(500, 'stopTiming')
  expect(read()).toBe(0.5)
  after(500, 'resetTiming')
  expect(read()).toBe(0)
})
