/*
 * Checks how the scheduler counts, paces, interrupts and stops its loops. The clock is fake, so
 * times are exact, but a loop moves on only while a test advances the timers; each test starts a
 * loop, advances the clock and only then awaits the end.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { AsyncScheduler } from '#player/runtime/scheduler.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** Runs the loop to its end and tells what its passes saw, and when (ms). */
async function passesOf(
  loop: (scheduler: AsyncScheduler, body: (value?: unknown) => Promise<void>) => Promise<void>,
) {
  const start = Date.now()
  const passes: unknown[] = []
  const times: number[] = []
  const ended = loop(new AsyncScheduler(), async (value) => {
    // Loops that hand over no value are numbered from 1 by their passes.
    passes.push(value ?? passes.length + 1)
    times.push(Date.now() - start)
  })
  // Has to come before the await below, which would otherwise wait for ever on a clock that stands
  // still.
  await vi.runAllTimersAsync()
  await ended
  return { passes, times, duration: Date.now() - start }
}

test.each([
  [3, 3],
  ['3', 3],
  [2.5, 3],
  [0.4, 0],
  [-1, 0],
  ['abc', 0],
])('a loop of %j times makes %d passes', async (times, count) => {
  const { passes, duration } = await passesOf((scheduler, body) =>
    scheduler.loopFinitely(body, times),
  )
  expect(passes).toHaveLength(count)
  // Each pass costs 10 ms, so 2.5 times is rounded to 3 passes and takes 30 ms.
  expect(duration).toBe(count * 10)
})

test.each([
  ['loopStep', 1, 5, 1, [1, 2, 3, 4]],
  ['loopStepClosedRange', 1, 5, 1, [1, 2, 3, 4, 5]],
  ['loopStep', 5, 1, 2, [5, 3]],
  ['loopStepClosedRange', 5, 1, -2, [5, 3, 1]],
  ['loopStepClosedRange', '1', '3', '1', [1, 2, 3]],
  ['loopStep', 3, 3, 1, []],
] as const)('%s from %j to %j by %j counts %j', async (loop, from, to, step, counted) => {
  // The direction follows from the two ends, whatever the sign of the step: 5 to 1 by 2 counts 5
  // and 3, and the closed range by -2 adds 1.
  const { passes, times } = await passesOf((scheduler, body) =>
    scheduler[loop](body, from, to, step),
  )
  expect(passes).toEqual(counted)
  // Counting loops wait before a pass, the others after it.
  expect(times[0] ?? 10).toBe(10)
})

test('break ends the inner loop alone, continue starts its next pass', async () => {
  const scheduler = new AsyncScheduler()
  const seen: string[] = []
  const ended = scheduler.loopStep(
    (outer) =>
      scheduler.listForEach(
        async (item) => {
          // Neither call lets the body go on to the push, so b is left out and d ends the list
          // before e.
          if (item === 'b') scheduler.continueLoop()
          if (item === 'd') scheduler.breakLoop()
          seen.push(outer + item)
        },
        ['a', 'b', 'c', 'd', 'e'],
      ),
    1,
    3,
    1,
  )
  await vi.runAllTimersAsync()
  await ended
  expect(seen).toEqual(['1a', '1c', '2a', '2c'])
})

test('loops pause while the scheduler is hung up and end quietly when it gives up', async () => {
  const scheduler = new AsyncScheduler()
  let count = 0
  const ended = scheduler.plan(() => scheduler.loopInfinitely(async () => count++))()
  await vi.advanceTimersByTimeAsync(25)
  // The passes came at 0, 10 and 20 ms.
  expect(count).toBe(3)
  scheduler.hangUp()
  // Hanging up twice still takes only one goOn to undo.
  scheduler.hangUp()
  await vi.advanceTimersByTimeAsync(100)
  expect(count).toBe(3)
  scheduler.goOn()
  await vi.advanceTimersByTimeAsync(10)
  expect(count).toBeGreaterThan(3)
  scheduler.giveUp()
  // Would never run out of timers if the endless loop went on.
  await vi.runAllTimersAsync()
  await expect(ended).resolves.toBeUndefined()
  const after = vi.fn()
  // After giving up, a newly planned function is not run either, yet its promise resolves.
  await scheduler.plan(after)()
  expect(after).not.toHaveBeenCalled()
})
