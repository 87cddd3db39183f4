// Loops that follow the display: one runs while something is held, one watches a condition for good.
import { reportFailure } from '#base/reportFailure.ts'

interface Marks {
  setPressed: (id: string) => void
  unsetPressed: (id: string) => void
}

/** One entry for each finger, and the mouse, on something. */
const presses = new Set<{ id: string }>()

/**
 * Marks something as pressed and runs the task once a frame, never twice at a time. Gives what ends
 * that; the mark stays while another finger is there.
 */
export function repeatWhilePressed(id: string, marks: Marks, task: () => unknown): () => void {
  const press = { id }
  presses.add(press)
  marks.setPressed(id)
  repeatWhile(() => presses.has(press), task)
  return () => {
    presses.delete(press)
    if (![...presses].some((other) => other.id === id)) marks.unsetPressed(id)
  }
}

/** Runs the task once a frame, never twice at a time, until the condition no longer holds. */
function repeatWhile(condition: () => boolean, task: () => unknown): void {
  let isBusy = false
  const frame = () => {
    if (!condition()) return
    requestAnimationFrame(frame)
    if (isBusy) return
    isBusy = true
    void settled(task).then(() => (isBusy = false))
  }
  requestAnimationFrame(frame)
}

/** Calls the handler each time the condition turns true, unless the handler is still at work. */
export function repeatOnRisingEdge(condition: () => unknown, handler: () => unknown): void {
  let wasMet = false
  let isBusy = false
  watches.push(() => {
    const isMet = Boolean(condition())
    const isRising = isMet && !wasMet
    wasMet = isMet
    if (!isRising || isBusy) return
    isBusy = true
    void settled(handler).then(() => (isBusy = false))
  })
  if (watches.length === 1) requestAnimationFrame(runWatches)
}

/** For the rest of the page's life. A game has hundreds: one frame for all takes half the time. */
const watches: (() => void)[] = []

function runWatches(): void {
  requestAnimationFrame(runWatches)
  for (const watch of watches) {
    try {
      watch()
    } catch (error) {
      reportFailure(error)
    }
  }
}

/** Done when the task is, also when it failed: the failure goes on to the page's own handlers. */
async function settled(task: () => unknown): Promise<void> {
  try {
    await task()
  } catch (error) {
    reportFailure(error)
  }
}
