// What mouse and fingers do on the bare screen.
import { isMobileUserAgent } from '#base/platform.ts'
import type { Point } from '#player/core/eventPairs.ts'
import {
  emitScreenPress,
  emitScreenPressHoldAndWait,
  emitScreenPressIn,
  emitScreenPressOut,
} from '#player/runtime/operations/events.ts'
import { setPressedScreenId, unsetPressedScreenId } from '#player/runtime/operations/screens.ts'
import { repeatWhilePressed } from '#player/runtime/pressLoops.ts'

import { isFromTouch } from './shared/clicks.ts'
import { fingersOf, onFingerUp, onMouseUp } from './shared/fingers.ts'

/** Where pointer or finger last moved over any screen: what a press that is held reports. */
const lastMove = { x: 0, y: 0 }
/** The same for each finger that is down and has moved. */
const fingerMoves = new Map<number, Point>()

const keepMove = (x: number, y: number) => void Object.assign(lastMove, { x, y })

const MARKS = { setPressed: setPressedScreenId, unsetPressed: unsetPressedScreenId }

/**
 * Handlers for the screen's element. The browser sends the mouse events as well, after the finger has left: on phones
 * programs hear of both presses.
 */
export function screenPresses(id: string) {
  /** Until the press-out that it gives. */
  const hold = (getPlace = (): Point => lastMove) => {
    const release = repeatWhilePressed(id, MARKS, () => {
      const { x, y } = getPlace()
      return emitScreenPressHoldAndWait(id, x, y)
    })
    return (x: number, y: number) => {
      release()
      emitScreenPressOut(id, x, y)
    }
  }
  return {
    // Positions of the mouse count from the element that was hit.
    onClick: onBareScreen<MouseEvent>(({ offsetX, offsetY }) =>
      emitScreenPress(id, offsetX, offsetY),
    ),
    onMouseDown: onBareScreen<MouseEvent>((press) => {
      if (isFromTouch(press) && !isMobileUserAgent()) return
      const { offsetX, offsetY, clientX, clientY } = press
      const pressOut = hold()
      const placeOf = (mouse: MouseEvent) =>
        [offsetX + mouse.clientX - clientX, offsetY + mouse.clientY - clientY] as const
      // Also over widgets: one of them may follow the mouse.
      const follow = (move: MouseEvent) => keepMove(...placeOf(move))
      window.addEventListener('mousemove', follow)
      onMouseUp((end) => {
        window.removeEventListener('mousemove', follow)
        pressOut(...placeOf(end))
      })
      emitScreenPressIn(id, offsetX, offsetY)
    }),
    onMouseMove: onBareScreen<MouseEvent>(({ offsetX, offsetY }) => keepMove(offsetX, offsetY)),
    // Positions of a finger count from the display's corner.
    onTouchStart: onBareScreen<TouchEvent>((start) => {
      for (const finger of fingersOf(start)) {
        const { identifier } = finger
        const pressOut = hold(() => fingerMoves.get(identifier) ?? lastMove)
        onFingerUp(finger, ({ clientX, clientY }) => {
          fingerMoves.delete(identifier)
          pressOut(clientX, clientY)
        })
        emitScreenPressIn(id, finger.clientX, finger.clientY)
      }
    }),
    onTouchMove: onBareScreen<TouchEvent>((move) => {
      const { clientX, clientY } = move.targetTouches[0]!
      keepMove(clientX, clientY)
      for (const { identifier, clientX: x, clientY: y } of fingersOf(move)) {
        fingerMoves.set(identifier, { x, y })
      }
    }),
  }
}

/** A press on a widget is none on the screen. */
const onBareScreen =
  <E extends Event>(handle: (event: E) => void) =>
  ({ nativeEvent }: { nativeEvent: E }) => {
    const screenId = (nativeEvent.target as Element).getAttribute('data-screen-id')
    if (screenId?.startsWith('SCREEN')) handle(nativeEvent)
  }
