import type { KeyboardEvent } from 'react'

import { clampNumber } from '#base/numbers.ts'

import type { SliderAttributes } from './sliderModel.ts'
import { setSliderWidgetValue } from './sliderOperations.ts'

/** Keys across the bar lead on to other widgets: a television's remote control has no more. */
export function slideWithKey(
  event: KeyboardEvent,
  id: string,
  { value, minValue, maxValue, step, direction, disabled }: SliderAttributes,
): void {
  const [back, forward] =
    direction === 'VERTICAL' ? ['ArrowDown', 'ArrowUp'] : ['ArrowLeft', 'ArrowRight']
  if (disabled || (event.key !== back && event.key !== forward)) return
  event.preventDefault()
  // Only whole numbers are stored.
  const pitch = Math.max(step, 1)
  const steps = (value - minValue) / pitch
  // The value may lie between two stops, as the maximum does.
  const stop = event.key === forward ? Math.floor(steps + 1) : Math.ceil(steps - 1)
  setSliderWidgetValue(id, clampNumber(minValue + stop * pitch, minValue, maxValue))
}
