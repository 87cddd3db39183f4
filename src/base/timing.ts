export const delay = (ms: number): Promise<void> =>
  new Promise((resolve) => setTimeout(resolve, ms))

/** Leaves the page its turn, where the browser tells when it has nothing to do. */
export function whenIdle(work: () => void): void {
  const wait = globalThis.requestIdleCallback ?? setTimeout
  wait(() => work())
}

/** Fails when it isn't done by then. The work goes on all the same: it must not do harm any more. */
export const inTime = <Result>(work: Promise<Result>, limitMs: number): Promise<Result> =>
  new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error(`not done after ${limitMs} ms`)), limitMs)
    void work.then(resolve, reject).finally(() => clearTimeout(timer))
  })

/** However often it is called meanwhile, the work is done once, when all that goes on now is over. */
export function onceAfterwards(work: () => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  return () => {
    timer ??= setTimeout(() => {
      timer = undefined
      work()
    })
  }
}
