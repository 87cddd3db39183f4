import { cdp } from 'vitest/browser'

export type MouseEventType = 'mousePressed' | 'mouseMoved' | 'mouseReleased'

interface Buttons {
  button?: 'none' | 'left' | 'right'
  /** All that are down: 1 is the left one, 2 the right one. */
  buttons?: number
}

/** What a real mouse does at a place of the window, with its left button unless told otherwise. */
export const sendMouse = (type: MouseEventType, x: number, y: number, buttons: Buttons = {}) =>
  cdp().send('Input.dispatchMouseEvent', { type, x, y, button: 'left', clickCount: 1, ...buttons })

/** Presses the left button over the element, at a point inside it, and gives what lets it go. */
export async function pressMouseOn(
  element: Element,
  point: { x: number; y: number } = { x: 5, y: 5 },
): Promise<() => Promise<unknown>> {
  const { left, top } = element.getBoundingClientRect()
  const place = [left + point.x, top + point.y] as const
  await sendMouse('mouseMoved', ...place, { button: 'none' })
  await sendMouse('mousePressed', ...place)
  return () => sendMouse('mouseReleased', ...place)
}
