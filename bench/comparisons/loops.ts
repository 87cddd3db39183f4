/*
 * Times 200 loops side by side on one scheduler against as many chains of timers. A chain waits
 * 100 times 10 ms in a row, so the bare side takes about a second at least, however many chains
 * run.
 */
import { generateAsyncScheduler } from '#player/runtime/scheduler.ts'

import { timed, type Comparison } from '../comparison.ts'

const LOOPS = 200
const PASSES = 100
const PASS_MS = 10

const allAtOnce = (loop: () => Promise<void>) =>
  timed(() => Promise.all(Array.from({ length: LOOPS }, loop)))

async function timerChain() {
  for (let pass = 0; pass < PASSES; pass++) {
    await new Promise((resolve) => setTimeout(resolve, PASS_MS))
  }
}

export const loops: Comparison = {
  what: `${LOOPS} scheduler loops at once, ${PASSES} passes each`,
  against: `chains of ${PASS_MS} ms timers`,
  wanted: 1.05,
  ours: () => {
    const scheduler = generateAsyncScheduler()
    return allAtOnce(() => scheduler.loopFinitely(async () => {}, PASSES))
  },
  bare: () => allAtOnce(timerChain),
}
