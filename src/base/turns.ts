/** Runs one piece of work after another: at once when nothing runs. */
export function createTurns() {
  let last: Promise<void> | undefined
  return <Result>(work: () => Promise<Result>): Promise<Result> => {
    const result = last ? last.then(work) : work()
    const end: Promise<void> = result
      .then(
        () => {},
        () => {},
      )
      .then(() => {
        if (last === end) last = undefined
      })
    last = end
    return result
  }
}

/** Runs so many pieces of work at a time. The others wait, in their order. */
export function createLanes(count: number) {
  let free = count
  const waiting: (() => void)[] = []
  return async <Result>(work: () => Promise<Result>): Promise<Result> => {
    if (free) free--
    else await new Promise<void>((goOn) => waiting.push(goOn))
    try {
      return await work()
    } finally {
      const goOn = waiting.shift()
      if (goOn) goOn()
      else free++
    }
  }
}
