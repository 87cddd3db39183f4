import type { TouchEvent } from 'react'

interface Finger {
  /** As the app knows it. */
  touch: Touch
  scroll: (moved: Touch) => void
}

/** Pixels of the app's page. A finger that moves further is not tapping. */
const TAP_RADIUS = 15

/**
 * While a finger rests on the page beside the app, such as the thumb that holds a tablet, Chromium tells only that page
 * of touches: those on the app are touches of its frame. Gives the frame's listener, which passes them on.
 */
export function passTouchesOn(): (event: TouchEvent<HTMLIFrameElement>) => void {
  const fingers = new Map<number, Finger>()
  return ({ nativeEvent, currentTarget: frame }) => {
    const { type, changedTouches } = nativeEvent
    const app = frame.contentWindow as Window & typeof globalThis
    const { left, top, width } = frame.getBoundingClientRect()
    const scale = width / frame.clientWidth
    for (const { identifier, clientX, clientY, screenX, screenY } of changedTouches) {
      const x = (clientX - left) / scale
      const y = (clientY - top) / scale
      const before = type === 'touchstart' ? undefined : fingers.get(identifier)
      const target = before ? before.touch.target : app.document.elementFromPoint(x, y)
      if (!target) continue
      const place = { clientX: x, clientY: y, pageX: x, pageY: y, screenX, screenY }
      const touch = new app.Touch({ identifier, target, ...place })
      const scroll = before?.scroll ?? scrollWith(touch)
      fingers.set(identifier, { touch, scroll })
      if (/end|cancel/.test(type)) fingers.delete(identifier)
      const touches = [...fingers.values()].map((finger) => finger.touch)
      const event = new app.TouchEvent(type, {
        bubbles: true,
        cancelable: true,
        composed: true,
        touches,
        targetTouches: touches.filter((one) => one.target === target),
        changedTouches: [touch],
      })
      if (target.dispatchEvent(event)) scroll(touch)
    }
  }
}

/** While several fingers are down, and may not zoom, the browser itself scrolls nothing. */
function scrollWith({ target, clientX, clientY }: Touch): (moved: Touch) => void {
  const box = findScrollBox(target as Element)
  const scrollTop = box?.scrollTop ?? 0
  let isSwipe = false
  return (moved) => {
    const way = clientY - moved.clientY
    isSwipe ||= Math.hypot(clientX - moved.clientX, way) > TAP_RADIUS
    if (isSwipe && box) box.scrollTop = scrollTop + way
  }
}

function findScrollBox(touched: Element | null): Element | undefined {
  for (let element = touched; element; element = element.parentElement) {
    const { overflowY, touchAction } = getComputedStyle(element)
    if (touchAction === 'none') return undefined
    if (/auto|scroll/.test(overflowY)) return element
  }
  return undefined
}
