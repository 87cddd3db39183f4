// Loops that follow the display: one runs while something is held, one watches a condition for good.

/**
 * Runs the task once a frame, never twice at a time, until the pointer is lifted anywhere.
 * Pass the pressed element: when it leaves the page meanwhile, it alone hears of the touch's end.
 */
export function repeatWhilePressed(task: () => unknown, pressed?: EventTarget | null): void {
  let isReleased = false
  let isBusy = false
  onRelease(() => (isReleased = true), pressed)
  const frame = () => {
    if (isReleased) return
    requestAnimationFrame(frame)
    if (isBusy) return
    isBusy = true
    void settled(task).then(() => (isBusy = false))
  }
  requestAnimationFrame(frame)
}

/** Calls back once, at the end of the press that has just begun. */
export function onRelease(released: () => void, pressed?: EventTarget | null): void {
  const listeners = new AbortController()
  const end = () => {
    listeners.abort()
    released()
  }
  const { signal } = listeners
  document.addEventListener('mouseup', end, { signal })
  for (const target of [document, pressed]) {
    target?.addEventListener('touchend', end, { signal })
    target?.addEventListener('touchcancel', end, { signal })
  }
}

/** Calls the handler each time the condition turns true, unless the handler is still at work. */
export function repeatOnRisingEdge(condition: () => unknown, handler: () => unknown): void {
  let wasMet = false
  let isBusy = false
  const frame = () => {
    requestAnimationFrame(frame)
    const isMet = Boolean(condition())
    const isRising = isMet && !wasMet
    wasMet = isMet
    if (!isRising || isBusy) return
    isBusy = true
    void settled(handler).then(() => (isBusy = false))
  }
  requestAnimationFrame(frame)
}

/** Done when the task is, also when it failed: the failure goes on to the page's own handlers. */
async function settled(task: () => unknown): Promise<void> {
  try {
    await task()
  } catch (error) {
    reportError(error)
  }
}
