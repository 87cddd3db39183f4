interface Click {
  button: Element
  area: DOMRect
  time: number
}

const LONGEST_BREAK_MS = 500

/**
 * The second half of a double click is meant for the button that the first half has met. Where that has moved or gone, as
 * the row of a list does that one deletes, another one has taken its place: it doesn't hear of the click.
 */
export function guardDoubleClicks(): void {
  let first: Click | undefined
  window.addEventListener(
    'click',
    (event) => {
      const button = (event.target as Element).closest('button')
      // Keys press without a place.
      if (!button || event.detail === 0) return
      if (first && button !== first.button && isSecondHalf(event, first)) {
        event.stopPropagation()
        first = undefined
      } else {
        first = { button, area: button.getBoundingClientRect(), time: event.timeStamp }
      }
    },
    { capture: true },
  )
}

/** iPads count each tap as a first one: `detail` doesn't tell. */
const isSecondHalf = ({ clientX, clientY, timeStamp }: MouseEvent, { area, time }: Click) =>
  timeStamp - time < LONGEST_BREAK_MS &&
  clientX >= area.left &&
  clientX <= area.right &&
  clientY >= area.top &&
  clientY <= area.bottom
