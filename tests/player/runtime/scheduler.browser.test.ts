import { expect, onTestFinished, test, vi } from 'vitest'

import { AsyncScheduler } from '#player/runtime/scheduler.ts'

test('in a hidden page, whose timers rest, only a loop that waits goes on', async () => {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const scheduler = new AsyncScheduler()
  let busyPasses = 0
  void scheduler.loopInfinitely(async () => void (busyPasses += 1))
  await scheduler.loopFinitely(() => AsyncScheduler.sleep(50), 5)
  expect(busyPasses).toBeLessThan(5)
})
