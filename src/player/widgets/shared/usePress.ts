import { useLayoutEffect, useRef, type MouseEvent, type TouchEvent } from 'react'

import { isFromTouch } from './clicks.ts'
import { fingersOf, onFingerUp, onMouseUp } from './fingers.ts'

interface Press {
  onPressIn: (pressed: Element) => void
  onPressOut: () => void
}

/** Tells when mouse or finger goes down and up again. The handlers belong on the pressed element. */
export function usePress(press: Press) {
  // A press may outlast several drawings: its end asks the latest.
  const latest = useRef(press)
  useLayoutEffect(() => {
    latest.current = press
  })
  const pressOut = () => latest.current.onPressOut()
  return {
    onMouseDown: ({ nativeEvent, currentTarget }: MouseEvent) => {
      // A phone sends the mouse events as well, after the finger has left.
      if (isFromTouch(nativeEvent)) return
      onMouseUp(pressOut)
      latest.current.onPressIn(currentTarget)
    },
    onTouchStart: ({ nativeEvent, currentTarget }: TouchEvent) => {
      for (const finger of fingersOf(nativeEvent)) {
        onFingerUp(finger, pressOut)
        latest.current.onPressIn(currentTarget)
      }
    },
  }
}
