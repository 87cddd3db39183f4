import { useLayoutEffect, useRef, type MouseEvent, type TouchEvent } from 'react'

interface Press {
  onPressIn: (pressed: Element) => void
  onPressOut: () => void
}

/** How long after a touch a mouse event may still be made up from it. */
const TOUCH_ECHO_MS = 1000

/** Tells when mouse or finger goes down and up again. The handlers belong on the pressed element. */
export function usePress(press: Press) {
  // A press may outlast several drawings: its end asks the latest.
  const latest = useRef(press)
  useLayoutEffect(() => {
    latest.current = press
  })
  const isTouched = useRef(false)
  const lastTouchEnd = useRef(-Infinity)

  /** A phone sends the mouse events as well, after the finger has left. */
  const isEcho = ({ nativeEvent, timeStamp }: MouseEvent) => {
    const { sourceCapabilities } = nativeEvent as { sourceCapabilities?: SourceCapabilities | null }
    return sourceCapabilities
      ? sourceCapabilities.firesTouchEvents
      : timeStamp - lastTouchEnd.current < TOUCH_ECHO_MS
  }

  return {
    onMouseDown: (event: MouseEvent) => {
      if (!isEcho(event)) latest.current.onPressIn(event.currentTarget)
    },
    onMouseUp: (event: MouseEvent) => {
      if (!isEcho(event)) latest.current.onPressOut()
    },
    onTouchStart: ({ target, currentTarget }: TouchEvent) => {
      if (isTouched.current) return
      isTouched.current = true
      // On the touched element itself: when it leaves the page meanwhile, no other hears of the end.
      const end = (event: Event) => {
        if ((event as globalThis.TouchEvent).targetTouches.length) return
        target.removeEventListener('touchend', end)
        target.removeEventListener('touchcancel', end)
        isTouched.current = false
        lastTouchEnd.current = event.timeStamp
        latest.current.onPressOut()
      }
      target.addEventListener('touchend', end)
      target.addEventListener('touchcancel', end)
      latest.current.onPressIn(currentTarget)
    },
  }
}

/** Only Chromium has it. */
interface SourceCapabilities {
  firesTouchEvents: boolean
}
