// What operations ask of the values that programs hand them. A value that is refused is told to the
// work's author; then the operation does nothing.
import { isValidColor } from '#base/colours.ts'
import type { RuntimeMessageId } from '#base/messages.ts'
import { isNumberOrText } from '#base/values.ts'
import { WidgetValidator, type RuntimeLogInput } from '#player/core/widgetValidator.ts'

import { hasImageResource } from './resources.ts'

/** The name tells the author which of the block's values is meant. Not all of them belong to a widget. */
export const checkNumber = (
  id: string,
  value: unknown,
  name: string | undefined,
  type: 'warning' | 'error' = 'error',
): value is number =>
  WidgetValidator.isNumber(value, {
    type,
    messageId: 'argNotNumber',
    values: { name },
    widgetId: id,
  })

export const checkRange = (
  id: string,
  value: number,
  bounds: { min?: number; max?: number },
  messageId: RuntimeMessageId = 'valueOutOfRange',
): boolean => WidgetValidator.range(value, bounds, { messageId, widgetId: id })

/** Numbers pass as texts. */
export const checkText = (value: unknown, refusal: RuntimeLogInput): value is number | string =>
  WidgetValidator.condition(isNumberOrText(value), { type: 'error', ...refusal })

export const checkColour = (id: string, colour: unknown): colour is string =>
  WidgetValidator.condition(isValidColor(colour), { messageId: 'argNotColor', widgetId: id })

/** The empty text passes: it takes a picture away. */
export const checkImage = (id: string, image: unknown): image is string =>
  WidgetValidator.condition(hasImageResource(image), {
    type: 'error',
    messageId: 'imageNotExists',
    widgetId: id,
  })
