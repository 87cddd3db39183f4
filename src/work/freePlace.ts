import { clampNumber } from '#base/numbers.ts'

import type { Position, Size, WidgetRecord } from './records.ts'
import { SCREEN_HEIGHT, SCREEN_WIDTH } from './widgetTypes.ts'

const FIRST_TOP = 120
const GAP = 20

/**
 * For a new widget, in the middle: below all others or in a gap between them. Then beside others, and at last so
 * that one still sees what it covers.
 */
export function findFreePlace(
  { width, height }: Size,
  widgets: readonly Pick<WidgetRecord, 'position' | 'size'>[],
): Position {
  // What fills the screen is there to be covered.
  const others = widgets.filter(
    ({ size }) => size.width < SCREEN_WIDTH || size.height < SCREEN_HEIGHT,
  )
  const lastLeft = Math.max(0, SCREEN_WIDTH - width)
  const lastTop = Math.max(0, SCREEN_HEIGHT - height)
  const middle = Math.round(lastLeft / 2)
  const besideOthers = others
    .flatMap(({ position: { x }, size }) => [x + size.width + GAP, x - GAP - width])
    .map((left) => Math.round(clampNumber(left, 0, lastLeft)))
  const ends = others.map(({ position, size }) => Math.ceil(position.y + size.height) + GAP)
  const tops = [Math.max(FIRST_TOP, ...ends), FIRST_TOP, ...ends].filter((top) => top <= lastTop)
  const isFree = (left: number, top: number) =>
    others.every(
      ({ position, size }, index) =>
        position.x + size.width <= left ||
        position.x >= left + width ||
        ends[index]! <= top ||
        position.y >= top + height,
    )
  for (const x of new Set([middle, ...besideOthers])) {
    const y = tops.find((top) => isFree(x, top))
    if (y !== undefined) return { x, y }
  }
  return { x: middle, y: Math.min(FIRST_TOP + GAP * (others.length % 8), lastTop) }
}
