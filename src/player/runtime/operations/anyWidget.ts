// What programs can do with a widget of any type.
import { clampNumber } from '#base/numbers.ts'
import { toNumber, valueToText } from '#base/values.ts'
import { getWidgetPropertyMax, getWidgetPropertyMin } from '#work/widgetTypeRegistry.ts'
import { MAX_OPACITY, MIN_OPACITY } from '#work/widgetTypes.ts'

import { checkRange } from '../argumentChecks.ts'
import { positionGetter, positionSetter, sizeGetter } from '../attributeOperations.ts'
import {
  getWidgetAttributes,
  getWidgetRecord,
  isWidgetVisible,
  updateWidgetAttribute,
  updateWidgetOpacity,
  updateWidgetSize,
  updateWidgetVisible,
} from '../widgetAccess.ts'

export const getWidgetWidth = sizeGetter('width')
export const getWidgetHeight = sizeGetter('height')
export const getWidgetPositionX = positionGetter('x')
export const getWidgetPositionY = positionGetter('y')
export const setWidgetPositionX = positionSetter('x')
export const setWidgetPositionY = positionSetter('y')

export const setWidgetWidth = (id: string, width: unknown): void =>
  setBoundedSize(id, 'width', width)

export const setWidgetHeight = (id: string, height: unknown): void =>
  setBoundedSize(id, 'height', height)

export const getWidgetVisible = (id: string) => isWidgetVisible(id)

export const setWidgetVisible = (id: string, visible: unknown): void =>
  updateWidgetVisible(id, visible)

export const getWidgetOpacity = (id: string): number => getWidgetRecord(id)?.opacity ?? MAX_OPACITY

export function setWidgetOpacity(id: string, value: unknown): void {
  const opacity = Math.round(toNumber(value))
  // A value that is no number would make the widget vanish or stay by chance.
  if (Number.isNaN(opacity)) return
  updateWidgetOpacity(id, clampNumber(opacity, MIN_OPACITY, MAX_OPACITY))
  checkRange(id, toNumber(value), { min: MIN_OPACITY, max: MAX_OPACITY }, 'opacityValueOutOfRange')
}

/** True for an enabled widget: the block that asks reads "is enabled". */
export const getWidgetDisabled = (id: string): boolean => !getWidgetAttributes(id)?.disabled

export const getWidgetAttribute = (id: string, key: string) => getWidgetAttributes(id)?.[key]

export const setWidgetAttribute = (id: string, key: string, value: unknown): void =>
  updateWidgetAttribute(id, key, value)

export const setWidgetTextAttribute = (id: string, key: string, value: unknown): void =>
  updateWidgetAttribute(id, key, valueToText(value))

/** The bounds of the widget's type hold for the value as given, before it is rounded. */
function setBoundedSize(id: string, side: 'width' | 'height', value: unknown): void {
  const widget = getWidgetRecord(id)
  if (!widget) return
  const bounds = {
    min: getWidgetPropertyMin(widget.type, `__${side}`),
    max: getWidgetPropertyMax(widget.type, `__${side}`),
  }
  if (typeof value !== 'number' || checkRange(id, value, bounds)) {
    updateWidgetSize(id, { [side]: value })
  }
}
