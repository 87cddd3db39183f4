/*
 * Checks that a hidden page holds back short sleeps but not those of a second.
 */
import { expect, onTestFinished, test, vi } from 'vitest'

import { AsyncScheduler } from '#player/runtime/scheduler.ts'

test('in a hidden page, whose timers rest, only a loop that waits for a second goes on', async () => {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  // Nobody advances this clock, so whatever relies on setTimeout stands still, and the long sleeps
  // must end by other means.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const scheduler = new AsyncScheduler()
  let quickPasses = 0
  void scheduler.loopInfinitely(async () => {
    quickPasses++
    await AsyncScheduler.sleep(50)
  })
  await scheduler.loopFinitely(() => AsyncScheduler.sleep(1000), 2)
  expect(quickPasses).toBe(1)
})
