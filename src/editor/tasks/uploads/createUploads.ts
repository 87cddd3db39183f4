import { settleAll } from '#base/settleAll.ts'
import { createLanes } from '#base/turns.ts'

/** What the system has taken from the browser counts as sent: on a slow line nothing seems to move until it is. */
const STILL_MS = 20_000
const SHORTEST_PAUSE_MS = 5_000
const LONGEST_PAUSE_MS = 60_000

/** What an upload gets. */
export interface Line {
  /** To be called whenever the upload has moved. */
  onprogress: () => void
  /** Ends the upload. */
  signal: AbortSignal
}

/**
 * Uploads that go on beside whatever the user does. When one has failed, `goOn` is to start again what is missing:
 * after ever longer pauses, and as soon as the browser is online.
 */
export function createUploads(goOn: () => void) {
  const running = new Map<string, Promise<void>>()
  /** On a slow line more uploads at a time would starve each other. */
  const inLane = createLanes(3)
  /** One function for each `whileMoving` that waits: starts its time limit anew. */
  const clocks = new Set<() => void>()
  let pauseMs = SHORTEST_PAUSE_MS
  let pause: ReturnType<typeof setTimeout> | undefined
  let movedAt = 0
  let ending = new AbortController()

  /** To be called, too, when something moves that shares the line with the uploads. */
  const noteMove = () => clocks.forEach((restart) => restart())

  function noteOwnMove(): void {
    movedAt = Date.now()
    noteMove()
  }

  /** A source that is being uploaded already isn't sent again. */
  function start(source: string, upload: (line: Line) => Promise<void>): Promise<void> {
    const known = running.get(source)
    if (known) return known
    noteOwnMove()
    const line = { onprogress: noteOwnMove, signal: ending.signal }
    const started = inLane(() => upload(line))
      .catch((error: unknown) => {
        tryAgainLater()
        throw error
      })
      .finally(() => {
        running.delete(source)
        if (!running.size && pause === undefined) pauseMs = SHORTEST_PAUSE_MS
      })
    running.set(source, started)
    return started
  }

  /** Gives the result of `work`, and fails once no upload moves any more. */
  const whileMoving = <Result>(work: Promise<Result>): Promise<Result> =>
    new Promise((resolve, reject) => {
      let timer: ReturnType<typeof setTimeout> | undefined
      const end = () => {
        clearTimeout(timer)
        clocks.delete(restart)
      }
      const restart = () => {
        clearTimeout(timer)
        timer = setTimeout(() => {
          end()
          reject(new Error('the uploads make no progress'))
        }, STILL_MS)
      }
      restart()
      clocks.add(restart)
      void work.then(resolve, reject).finally(end)
    })

  function tryAgainLater(): void {
    if (pause !== undefined) return
    pause = setTimeout(tryAgain, pauseMs)
    window.addEventListener('online', tryAgain)
    pauseMs = Math.min(2 * pauseMs, LONGEST_PAUSE_MS)
  }

  function tryAgain(): void {
    clearTimeout(pause)
    pause = undefined
    window.removeEventListener('online', tryAgain)
    goOn()
  }

  /** Ends the uploads that run now: others need their place. */
  function end(): void {
    ending.abort()
    ending = new AbortController()
  }

  return {
    start,
    end,
    noteMove,
    whileMoving,
    /** Waits for the uploads of these sources that run now, unless uploads already stand still. */
    async settle(sources: readonly string[]): Promise<void> {
      if (Date.now() - movedAt >= STILL_MS) return
      await whileMoving(settleAll(sources.flatMap((source) => running.get(source) ?? [])))
    },
  }
}
