/** In these the browser itself follows the finger, unless the page deals with its moves. */
const FOLLOWERS = 'input[type="range"], audio, video'

const places = new WeakSet<GlobalEventHandlers>()

/**
 * After a quick swipe over what doesn't scroll, Chromium goes on rolling there for up to two seconds, and the next tap
 * anywhere only ends that. It doesn't when the page deals with the finger's moves. Where it does, scrolling begins only
 * once the page has time: choose small places in a page that is busy.
 */
export function keepTapsAfterSwipes(place: GlobalEventHandlers | null): void {
  // Other browsers would take a finger that trembles for a swipe, and make no click of its tap.
  if (!place || places.has(place) || !('InputDeviceCapabilities' in window)) return
  places.add(place)
  let path: HTMLElement[] = []
  let start: TouchEvent | undefined
  let isHeld: boolean | undefined
  const begin = (event: TouchEvent) => {
    path = event.composedPath().filter((one) => one instanceof Element) as HTMLElement[]
    start = event
    isHeld = undefined
    // The place hears no more of a finger whose element leaves the page, as when a card is swiped away.
    path[0]!.addEventListener('touchmove', hold, { passive: false })
  }
  const hold = (move: TouchEvent) => {
    isHeld ??= start && !path[0]!.matches(FOLLOWERS) && !isForBrowser(move, start, path)
    if (isHeld && move.cancelable) move.preventDefault()
  }
  place.addEventListener('touchstart', begin, { capture: true, passive: true })
  place.addEventListener('touchmove', hold, { capture: true, passive: false })
}

/** What several fingers do never scrolls in the player, as nobody may zoom there: each place can be such a one. */
export function keepTapsAfterSeveralFingers(): void {
  const watch = ({ touches, target }: TouchEvent) => {
    if (touches.length > 1) keepTapsAfterSwipes(target as HTMLElement)
  }
  window.addEventListener('touchstart', watch, { capture: true, passive: true })
}

/** As the browser reckons: it takes several fingers for zooming, which all elements around them must allow. */
function isForBrowser(move: TouchEvent, start: TouchEvent, path: HTMLElement[]): boolean {
  if (start.touches.length === 1) {
    return scrollsTowards(move.changedTouches[0]!, start.changedTouches[0]!, path)
  }
  return path.every((one) => /auto|manipulation|zoom/.test(getComputedStyle(one).touchAction))
}

/** An element's rule holds up to the box that scrolls. */
function scrollsTowards(finger: Touch, start: Touch, path: HTMLElement[]): boolean {
  const x = Math.abs(finger.clientX - start.clientX)
  const y = Math.abs(finger.clientY - start.clientY)
  const allowed = x > y ? /auto|manipulation|pan-[xlr]/ : /auto|manipulation|pan-[yud]/
  for (const element of path) {
    const { touchAction, overflow } = getComputedStyle(element)
    // Parts of a line of text have no box of their own, and no rule.
    if (element.clientWidth && !allowed.test(touchAction)) return false
    if (/auto|scroll/.test(overflow)) break
  }
  return true
}
