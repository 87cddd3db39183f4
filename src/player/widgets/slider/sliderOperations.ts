/*
 * Carries out what a program asks of a slider, and holds the events that dragging emits. Changes
 * of the value and of its two bounds pass the checks here before they reach the widget's record.
 * Bounds are checked against the value, and the value against the bounds, so each setter leans on
 * what the others have stored. Drags, keys and programs all store the value through the same
 * setter; a drag alone keeps it silent and emits the events itself.
 */
import { emits, registersFor } from '#player/core/eventPairs.ts'
import { WidgetValidator } from '#player/core/widgetValidator.ts'
import { checkNumber, checkRange } from '#player/runtime/argumentChecks.ts'
import {
  attributeGetter,
  attributeSetter,
  positionGetter,
  positionSetter,
  sizeGetter,
  sizeSetter,
} from '#player/runtime/attributeOperations.ts'
import {
  getWidgetRecord,
  updateWidgetAttributes,
  updateWidgetVisible,
} from '#player/runtime/widgetAccess.ts'

import type { SliderAttributes } from './sliderModel.ts'

export const argsOnSliderWidgetStartToSlide = registersFor('START_TO_SLIDE')
export const emitSliderWidgetStartToSlide = emits<[value: number]>('START_TO_SLIDE', 1)
export const argsOnSliderWidgetChange = registersFor('CHANGE')
export const emitSliderWidgetChange = emits<[value: number]>('CHANGE', 1)
export const argsOnSliderWidgetEndToSlide = registersFor('END_TO_SLIDE')
export const emitSliderWidgetEndToSlide = emits<[value: number]>('END_TO_SLIDE', 1)

export const getSliderWidgetPositionX = positionGetter('x')
export const getSliderWidgetPositionY = positionGetter('y')
export const getSliderWidgetWidth = sizeGetter('width')
export const getSliderWidgetHeight = sizeGetter('height')
export const getSliderWidgetValue = attributeGetter<SliderAttributes>('value')
export const getSliderWidgetMinValue = attributeGetter<SliderAttributes>('minValue')
export const getSliderWidgetMaxValue = attributeGetter<SliderAttributes>('maxValue')

export const setSliderWidgetPositionX = positionSetter('x')
export const setSliderWidgetPositionY = positionSetter('y')
export const setSliderWidgetWidth = sizeSetter('width')
export const setSliderWidgetVisible = (id: string, visible: unknown): void =>
  updateWidgetVisible(id, visible)
/**
 * Holds back fingers, mouse and keys, which look at this field themselves. The value setter does
 * not, so a program can still move a disabled slider.
 */
export const setSliderWidgetDisabled = attributeSetter<SliderAttributes>('disabled')

/** A program that sets the value sees a whole slide. The bounds hold for the rounded value. */
export function setSliderWidgetValue(id: string, value: unknown, emit?: unknown): void {
  const slider = sliderOf(id)
  if (!slider || !checkNumber(id, value, '滑块位置')) return
  // Rounding comes before the check: with a maximum of 10, 10.4 is checked as 10, but 10.5 as 11.
  const rounded = Math.round(value)
  const bounds = { min: slider.minValue, max: slider.maxValue }
  if (!checkRange(id, rounded, bounds, 'sliderValueOutOfRange')) return
  // Nothing is stored or emitted for an unchanged value, as when a key is pressed at the end of
  // the bar.
  if (rounded === slider.value) return
  // Stored before the events, so that a handler reading the value gets the new one.
  updateWidgetAttributes<SliderAttributes>(id, { value: rounded })
  // Only a literal false silences it; leaving the argument out emits all three. A drag passes
  // false because its start and end come from the gesture.
  if (emit === false) return
  emitSliderWidgetStartToSlide(id, rounded)
  emitSliderWidgetChange(id, rounded)
  emitSliderWidgetEndToSlide(id, rounded)
}

export function setSliderWidgetMaxValue(id: string, max: unknown): void {
  const slider = sliderOf(id)
  if (!slider || !checkNumber(id, max, '最大值')) return
  warnOfEmptyRange(id, max, slider.minValue)
  if (isOutside(id, max, { min: slider.value })) return
  // The bound was checked unrounded, and rounding cannot carry it past a whole value: with the
  // value at 7, a maximum of 7.4 is stored as 7.
  updateWidgetAttributes<SliderAttributes>(id, { maxValue: Math.round(max) })
}

export function setSliderWidgetMinValue(id: string, min: unknown): void {
  const slider = sliderOf(id)
  if (!slider || !checkNumber(id, min, '最小值')) return
  warnOfEmptyRange(id, min, slider.maxValue)
  if (isOutside(id, min, { max: slider.value })) return
  // The mirror of the maximum: with the value at 7, a minimum of 6.6 is stored as 7.
  updateWidgetAttributes<SliderAttributes>(id, { minValue: Math.round(min) })
}

const sliderOf = (id: string) => getWidgetRecord(id)?.attributes as SliderAttributes | undefined

/** Only a warning: such a slider is drawn full. */
const warnOfEmptyRange = (id: string, bound: number, otherBound?: number) =>
  WidgetValidator.condition(bound !== otherBound, {
    messageId: 'sliderMaxValueEqualMinValue',
    widgetId: id,
  })

/** A bound may not pass the value. */
const isOutside = (id: string, bound: number, limits: { min?: number; max?: number }) =>
  !checkRange(id, bound, limits, 'sliderMaxValueOrMinValueOutOfRange')
