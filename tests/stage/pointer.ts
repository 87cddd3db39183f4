import { cdp } from 'vitest/browser'

import type { Stage } from '#stage/stage.ts'

import { type MouseEventType, sendMouse } from '../mouse.ts'

/** Where a point of the stage lies on the page. Points beyond the canvas work, too. */
function onPage(stage: Stage, x: number, y: number): { x: number; y: number } {
  const box = stage.get_view().getBoundingClientRect()
  const { width, height } = stage.get_view_size()
  return {
    x: box.x + ((x + width / 2) * box.width) / width,
    y: box.y + ((height / 2 - y) * box.height) / height,
  }
}

/** A real mouse of the browser, in stage units. */
export function mouseOn(stage: Stage) {
  const send = (type: MouseEventType, buttons: number) => (stageX: number, stageY: number) => {
    const { x, y } = onPage(stage, stageX, stageY)
    return sendMouse(type, x, y, { button: type === 'mouseMoved' ? 'none' : 'left', buttons })
  }
  return {
    hover: send('mouseMoved', 0),
    press: send('mousePressed', 1),
    drag: send('mouseMoved', 1),
    release: send('mouseReleased', 0),
  }
}

/** Real fingers, in the order of their ids. Lifting names those that leave; without any, all do. */
export function fingersOn(stage: Stage) {
  const send = (
    type: 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel',
    points: [x: number, y: number][],
  ) =>
    cdp().send('Input.dispatchTouchEvent', {
      type,
      touchPoints: points.map(([x, y], id) => ({ ...onPage(stage, x, y), id })),
    })
  return {
    put: (...points: [x: number, y: number][]) => send('touchStart', points),
    move: (...points: [x: number, y: number][]) => send('touchMove', points),
    lift: (...points: [x: number, y: number][]) => send('touchEnd', points),
    cancel: () => send('touchCancel', []),
  }
}
