import { clampNumber } from '#base/numbers.ts'

import type { Position, Size, WidgetRecord } from './records.ts'
import { SCREEN_HEIGHT, SCREEN_WIDTH } from './widgetTypes.ts'

const FIRST_TOP = 120
const GAP = 20

type Placed = Pick<WidgetRecord, 'position' | 'size'>

/** For a new widget: where it covers no other, else only a background, or so that one still sees what it covers. */
export function findFreePlace(size: Size, others: readonly Placed[]): Position {
  const inFront = isSmall(size) ? others.filter((other) => isSmall(other.size)) : others
  return (
    findGap(size, others) ??
    findGap(size, inFront) ?? {
      x: Math.max(0, Math.round((SCREEN_WIDTH - size.width) / 2)),
      y: Math.max(0, Math.min(FIRST_TOP + GAP * (others.length % 8), SCREEN_HEIGHT - size.height)),
    }
  )
}

const isSmall = ({ width, height }: Size) => width * height < (SCREEN_WIDTH * SCREEN_HEIGHT) / 2

/** A place in the middle, below all others or in a gap between them; if there is none, a place beside them. */
function findGap({ width, height }: Size, others: readonly Placed[]): Position | undefined {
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
  return undefined
}
