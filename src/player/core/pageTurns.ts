// Handlers that set each other off wait for promises alone, so the page would never get its turn again.

/** Some statements draw a whole screen: after more of them the page would stand still for seconds. */
const STATEMENTS_BETWEEN_LOOKS = 16
const LONGEST_WAIT_MS = 200
const PAUSE_MS = 10

let statementCount = 0
/** When the page was asked for its next timer; undefined once that has come. */
let askedAt: number | undefined
/** One pause for all handlers, so that they go on in the order of their events. */
let pause: Promise<void> | undefined

/** Called with every statement: what it has to wait for when the page has waited for too long. */
export function pauseForPage(): Promise<void> | undefined {
  if (++statementCount % STATEMENTS_BETWEEN_LOOKS === 0) lookAtPage()
  return pause
}

function lookAtPage(): void {
  if (askedAt === undefined) {
    askedAt = Date.now()
    setTimeout(() => (askedAt = undefined))
  } else if (Date.now() - askedAt > LONGEST_WAIT_MS) {
    pause ??= new Promise((resolve) => {
      setTimeout(() => {
        pause = undefined
        resolve()
      }, PAUSE_MS)
    })
  }
}
