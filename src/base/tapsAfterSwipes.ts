/**
 * After a quick swipe over what doesn't scroll, Chromium goes on rolling there for up to two seconds, and the next tap
 * anywhere only ends that. It doesn't when the page deals with the finger's moves. Where it does, scrolling begins only
 * once the page has time: choose small places in a page that is busy.
 */
export function keepTapsAfterSwipes(place: GlobalEventHandlers | null): void {
  // Other browsers would take a finger that trembles for a swipe, and make no click of its tap.
  if (!place || !('InputDeviceCapabilities' in window)) return
  let start: Touch | undefined
  let isHeld: boolean | undefined
  const begin = ({ touches }: TouchEvent) => {
    if (touches.length > 1) return
    start = touches[0]
    isHeld = undefined
  }
  const hold = (move: TouchEvent) => {
    isHeld ??= start && !scrollsTowards(move.changedTouches[0]!, start)
    if (isHeld && move.cancelable) move.preventDefault()
  }
  place.addEventListener('touchstart', begin, { capture: true, passive: true })
  place.addEventListener('touchmove', hold, { capture: true, passive: false })
}

/** As the browser reckons: an element's rule holds up to the box that scrolls. */
function scrollsTowards(finger: Touch, start: Touch): boolean {
  const x = Math.abs(finger.clientX - start.clientX)
  const y = Math.abs(finger.clientY - start.clientY)
  const allowed = x > y ? /auto|manipulation|pan-[xlr]/ : /auto|manipulation|pan-[yud]/
  for (let element = start.target as Element | null; element; element = element.parentElement) {
    const { touchAction, overflow } = getComputedStyle(element)
    if (!allowed.test(touchAction)) return false
    if (/auto|scroll/.test(overflow)) break
  }
  return true
}
