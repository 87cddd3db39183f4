// Where a widget may stand and how large it may be, so that one can always take hold of it again.
import { clampNumber } from '#base/numbers.ts'
import { getComponent } from '#editor/editor.ts'
import type { Position, Size, WidgetRecord } from '#work/records.ts'
import { SCREEN_HEIGHT, SCREEN_WIDTH } from '#work/widgetTypes.ts'

/** On the screen as a whole, while it isn't larger. */
export const keepPosition = (
  { size }: Pick<WidgetRecord, 'size'>,
  { x, y }: Position,
): Position => ({
  x: Math.round(clampNumber(x, 0, Math.max(0, SCREEN_WIDTH - size.width))),
  y: Math.round(clampNumber(y, 0, Math.max(0, SCREEN_HEIGHT - size.height))),
})

/** A size that the widget's type allows, and that doesn't reach over the screen's edge. */
export function keepSize({ type, position }: WidgetRecord, { width, height }: Size): Size {
  const [widths, heights] = sizeRangeOf(type)
  const within = (value: number, [least, most]: [number, number], room: number) =>
    Math.round(Math.max(Math.min(value, most, room), least, LEAST_SIZE))
  return {
    width: within(width, widths, SCREEN_WIDTH - position.x),
    height: within(height, heights, SCREEN_HEIGHT - position.y),
  }
}

/** A smaller one can't be taken hold of again. */
const LEAST_SIZE = 10

const sizeRangeOf = (type: string): [[number, number], [number, number]] =>
  getComponent(type)
    ?.editConfig.flat()
    .find(({ sizeRange }) => sizeRange)?.sizeRange ?? [
    [0, Infinity],
    [0, Infinity],
  ]
