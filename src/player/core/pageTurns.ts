// Handlers that set each other off wait for promises alone, so the page would never get its turn again.

/** Some statements draw a whole screen: after more of them the page would stand still for seconds. */
const STATEMENTS_BETWEEN_LOOKS = 16
const LONGEST_WAIT_MS = 200
const PAUSE_MS = 10

let statementCount = 0
/** When the page was asked for its next timer; undefined once that has come. */
let askedAt: number | undefined
let isHeldUp = false

/** Called with every statement: true when the page has been waiting for its turn for too long. */
export function isPageHeldUp(): boolean {
  if (++statementCount % STATEMENTS_BETWEEN_LOOKS === 0) lookAtPage()
  return isHeldUp
}

export const givePageItsTurn = (): Promise<void> =>
  new Promise((resolve) => setTimeout(resolve, PAUSE_MS))

function lookAtPage(): void {
  if (askedAt !== undefined) {
    isHeldUp = Date.now() - askedAt > LONGEST_WAIT_MS
  } else {
    askedAt = Date.now()
    setTimeout(() => {
      askedAt = undefined
      isHeldUp = false
    })
  }
}
