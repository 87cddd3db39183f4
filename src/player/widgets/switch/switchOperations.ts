/*
 * Lets programs read and change a switch and hear of its changes. Taps store their state through
 * the same setter as programs, so both raise the same event.
 */
import { emits, registersFor } from '#player/core/eventPairs.ts'
import {
  attributeGetter,
  attributeSetter,
  positionGetter,
  positionSetter,
} from '#player/runtime/attributeOperations.ts'
import {
  getWidgetRecord,
  updateWidgetAttributes,
  updateWidgetVisible,
} from '#player/runtime/widgetAccess.ts'

import type { SwitchAttributes } from './switchModel.ts'

export const argsOnSwitchWidgetChange = registersFor('CHANGE')
export const emitSwitchWidgetChange = emits<[value: unknown]>('CHANGE', 1)

export const getSwitchWidgetPositionX = positionGetter('x')
export const getSwitchWidgetPositionY = positionGetter('y')
export const getSwitchWidgetState = attributeGetter<SwitchAttributes>('value')

/** Tells the program of every change, its own included. */
export function setSwitchWidgetState(id: string, state: unknown): void {
  const widget = getWidgetRecord(id)
  // The comparison is strict, so setting false where no state was stored yet counts as a change. A
  // handler that sets the same state again ends here instead of looping.
  if (!widget || widget.attributes.value === state) return
  updateWidgetAttributes<SwitchAttributes>(id, { value: state })
  emitSwitchWidgetChange(id, state)
}

export const setSwitchWidgetVisible = (id: string, visible: unknown): void =>
  updateWidgetVisible(id, visible)
export const setSwitchWidgetPositionX = positionSetter('x')
export const setSwitchWidgetPositionY = positionSetter('y')
/**
 * Stops taps only; the state setter does not look at it.
 */
export const setSwitchWidgetDisabled = attributeSetter<SwitchAttributes>('disabled')
