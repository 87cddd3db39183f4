/** Hands a failure to the page's own handlers, where crashes are reported, and goes on. */
export function reportFailure(failure: unknown): void {
  setTimeout(() => {
    throw failure
  })
}
