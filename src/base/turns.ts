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
