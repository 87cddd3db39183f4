const LONGEST_BREAK_MS = 500
/** In pixels: fingers don't meet the same point twice. */
const REACH = 20

/**
 * The second half of a double click is meant for the button that the first half has met. Where that has moved or gone, as
 * the row of a list does that one deletes, another one has taken its place: it doesn't hear of the click.
 */
export function guardDoubleClicks(): void {
  let first: { button: Element; event: MouseEvent } | undefined
  window.addEventListener(
    'click',
    (event) => {
      const button = (event.target as Element).closest('button')
      // Keys press without a place.
      if (!button || event.detail === 0) return
      if (first && button !== first.button && isSecondHalf(event, first.event, button)) {
        event.stopPropagation()
        first = undefined
      } else first = { button, event }
    },
    { capture: true },
  )
}

/** iPads count each tap as a first one: `detail` doesn't tell. */
const isSecondHalf = (second: MouseEvent, first: MouseEvent, button: Element) =>
  second.timeStamp - first.timeStamp < LONGEST_BREAK_MS &&
  Math.hypot(second.clientX - first.clientX, second.clientY - first.clientY) < REACH &&
  button.contains(document.elementFromPoint(first.clientX, first.clientY))
