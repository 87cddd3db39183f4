import { cdp } from 'vitest/browser'

/** Presses the left button over the element, at a point inside it, and gives what lets it go. */
export async function pressMouseOn(
  element: Element,
  point: { x: number; y: number } = { x: 5, y: 5 },
): Promise<() => Promise<unknown>> {
  const { left, top } = element.getBoundingClientRect()
  const mouse = (type: 'mouseMoved' | 'mousePressed' | 'mouseReleased') =>
    cdp().send('Input.dispatchMouseEvent', {
      type,
      x: left + point.x,
      y: top + point.y,
      button: type === 'mouseMoved' ? 'none' : 'left',
      clickCount: 1,
    })
  await mouse('mouseMoved')
  await mouse('mousePressed')
  return () => mouse('mouseReleased')
}
