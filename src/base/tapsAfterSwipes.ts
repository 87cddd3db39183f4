const ENDS = ['touchend', 'touchcancel'] as const

/**
 * After a quick swipe over a place that doesn't scroll, Chromium goes on rolling there for up to two seconds, and the
 * next tap anywhere only ends that. It doesn't roll when the page deals with the finger's moves.
 */
export function keepTapsAfterSwipes(): void {
  // Other browsers would take a finger that trembles for a swipe, and make no click of its tap.
  if (!('InputDeviceCapabilities' in window)) return
  window.addEventListener('touchstart', followSwipe, { capture: true, passive: true })
}

function followSwipe({ target, changedTouches: [finger] }: TouchEvent): void {
  const element = target as HTMLElement
  const ways = waysToScroll(element)
  if (!finger || (ways.x && ways.y)) return
  let isHeld: boolean | undefined
  const hold = (move: TouchEvent) => {
    const { clientX, clientY } = move.changedTouches[0]!
    const isSideways = Math.abs(clientX - finger.clientX) > Math.abs(clientY - finger.clientY)
    isHeld ??= !(isSideways ? ways.x : ways.y)
    if (isHeld && move.cancelable) move.preventDefault()
  }
  const stop = () => {
    element.removeEventListener('touchmove', hold)
    for (const type of ENDS) element.removeEventListener(type, stop)
  }
  // Only while a finger is down there: otherwise each scrolling would wait for the page.
  element.addEventListener('touchmove', hold, { passive: false })
  for (const type of ENDS) element.addEventListener(type, stop)
}

/** As the browser reckons: the rules hold up to the box that scrolls. */
function waysToScroll(touched: Element): { x: boolean; y: boolean } {
  const ways = { x: true, y: true }
  for (let element: Element | null = touched; element; element = element.parentElement) {
    const { touchAction, overflow } = getComputedStyle(element)
    ways.x &&= /auto|manipulation|pan-[xlr]/.test(touchAction)
    ways.y &&= /auto|manipulation|pan-[yud]/.test(touchAction)
    if (/auto|scroll/.test(overflow)) break
  }
  return ways
}
