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
    return ({ x, y }: Point) => {
      release()
      emitScreenPressOut(id, x, y)
    }
  }
  return {
    onClick: onBareScreen<MouseEvent>((click, placeOf) => {
      const { x, y } = placeOf(click)
      emitScreenPress(id, x, y)
    }),
    onMouseDown: onBareScreen<MouseEvent>((press, placeOf) => {
      if (isFromTouch(press) && !isMobileUserAgent()) return
      const pressOut = hold()
      // Also over widgets: one of them may follow the mouse.
      const keepMove = (move: MouseEvent) => void Object.assign(lastMove, placeOf(move))
      window.addEventListener('mousemove', keepMove)
      onMouseUp((end) => {
        window.removeEventListener('mousemove', keepMove)
        pressOut(placeOf(end))
      })
      const { x, y } = placeOf(press)
      emitScreenPressIn(id, x, y)
    }),
    onMouseMove: onBareScreen<MouseEvent>((move, placeOf) => {
      Object.assign(lastMove, placeOf(move))
    }),
    onTouchStart: onBareScreen<TouchEvent>((start, placeOf) => {
      for (const finger of fingersOf(start)) {
        const { identifier } = finger
        const pressOut = hold(() => fingerMoves.get(identifier) ?? lastMove)
        onFingerUp(finger, (end) => {
          fingerMoves.delete(identifier)
          pressOut(placeOf(end))
        })
        const { x, y } = placeOf(finger)
        emitScreenPressIn(id, x, y)
      }
    }),
    onTouchMove: onBareScreen<TouchEvent>((move, placeOf) => {
      Object.assign(lastMove, placeOf(move.targetTouches[0]!))
      for (const finger of fingersOf(move)) fingerMoves.set(finger.identifier, placeOf(finger))
    }),
  }
}

/** Counts from the corner of the design area, as the places of widgets do: a long display has a margin above it. */
type PlaceOf = (pressed: MouseEvent | Touch) => Point

/** A press on a widget is none on the screen. */
const onBareScreen =
  <E extends Event>(handle: (event: E, placeOf: PlaceOf) => void) =>
  ({ nativeEvent, currentTarget }: { nativeEvent: E; currentTarget: Element }) => {
    const screenId = (nativeEvent.target as Element).getAttribute('data-screen-id')
    if (!screenId?.startsWith('SCREEN')) return
    const designArea = currentTarget.firstElementChild!
    handle(nativeEvent, ({ clientX, clientY }) => {
      const { left, top } = designArea.getBoundingClientRect()
      return { x: clientX - left, y: clientY - top }
    })
  }
