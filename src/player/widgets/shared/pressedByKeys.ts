import type { KeyboardEvent } from 'react'

/** For elements that aren't buttons of the browser: keys reach and press them as they do those. */
export const pressedByKeys = { tabIndex: 0, onKeyDown: pressWithKey }

function pressWithKey(event: KeyboardEvent<HTMLElement>): void {
  if (event.key !== 'Enter' && event.key !== ' ') return
  // Space would scroll the page.
  event.preventDefault()
  if (!event.repeat) event.currentTarget.click()
}
