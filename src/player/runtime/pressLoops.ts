// Loops that follow the display: one runs while something is held, one watches a condition for good.
import { reportFailure } from '#base/reportFailure.ts'

/**
 * Runs the task once a frame, never twice at a time, until the pointer is lifted anywhere.
 * Pass the pressed element: when it leaves the page meanwhile, it alone hears of the touch's end.
 */
export function repeatWhilePressed(task: () => unknown, pressed?: EventTarget | null): void {
  let isReleased = false
  onRelease(() => (isReleased = true), pressed)
  repeatWhile(() => !isReleased, task)
}

/** Runs the task once a frame, never twice at a time, until the condition no longer holds. */
export function repeatWhile(condition: () => boolean, task: () => unknown): void {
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

/** Calls back once, at the end of the press that has just begun. */
export function onRelease(released: () => void, pressed?: EventTarget | null): void {
  const targets = pressed ? [document, pressed] : [document]
  const end = () => {
    for (const target of targets) {
      for (const type of RELEASES) target.removeEventListener(type, end)
    }
    released()
  }
  for (const target of targets) {
    for (const type of RELEASES) target.addEventListener(type, end)
  }
}

// Not "pointercancel": it comes as soon as a finger starts to pan, while the touch goes on.
const RELEASES = ['mouseup', 'touchend', 'touchcancel']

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
