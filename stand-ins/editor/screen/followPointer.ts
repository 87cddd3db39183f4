import type { PointerEvent } from 'react'

/** A press may shake a little. */
const STILL = 3

/**
 * Tells how far the pointer that has pressed something goes from there, in pixels of the page. A second finger
 * changes nothing. `end` hears where it was let go, unless it hasn't moved.
 */
export function followPointer(
  { currentTarget, pointerId, clientX, clientY }: PointerEvent<HTMLElement>,
  follow: (x: number, y: number) => void,
  end: (last?: MouseEvent) => void,
): void {
  let last: globalThis.PointerEvent | undefined
  const move = (event: globalThis.PointerEvent) => {
    if (event.pointerId !== pointerId) return
    const x = event.clientX - clientX
    const y = event.clientY - clientY
    if (!last && Math.hypot(x, y) < STILL) return
    last = event
    follow(x, y)
  }
  const release = (event: globalThis.PointerEvent) => {
    if (event.pointerId !== pointerId) return
    currentTarget.removeEventListener('pointermove', move)
    currentTarget.removeEventListener('lostpointercapture', release)
    end(last)
  }
  currentTarget.setPointerCapture(pointerId)
  currentTarget.addEventListener('pointermove', move)
  currentTarget.addEventListener('lostpointercapture', release)
}
