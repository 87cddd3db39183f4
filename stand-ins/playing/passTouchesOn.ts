import type { TouchEvent } from 'react'

interface Finger {
  /** As the app knows it. */
  touch: Touch
  /** What it scrolls. */
  box?: Element
}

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
      const box = before ? before.box : findScrollBox(target as Element)
      fingers.set(identifier, { touch, box })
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
      const isFree = target.dispatchEvent(event)
      // While several fingers are down, and may not zoom, the browser itself scrolls nothing.
      if (isFree && before) box?.scrollBy(0, before.touch.clientY - y)
    }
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
