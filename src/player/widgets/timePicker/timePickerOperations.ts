/*
 * Gives programs the time chosen in a picker, whole or by its parts, and lets them open it. Both
 * getters work from the timestamp in the widget's attributes.
 */
import { formatDateParts } from '#base/dates.ts'
import { emits, registersFor } from '#player/core/eventPairs.ts'
import { getWidgetAttributes } from '#player/runtime/widgetAccess.ts'

import type { PickerAttributes } from '../shared/pickers/pickerModel.ts'

export const argsOnTimePickerSelectDone = registersFor('TIME_PICKER_SELECT_DONE')
export const emitTimePickerSelectDone = emits<
  [time: string, hour: number, minute: number, second: number]
>('TIME_PICKER_SELECT_DONE', 4)

/** 0 for an unknown part, and while no time is chosen. */
export function getTimePickerValue(id: string, part: unknown): number {
  const time = chosenTime(id)
  if (!time) return 0
  const { h, min, s } = formatDateParts(time)
  // With 14:05:30 chosen, 'hour' gives 14 and 'second' 30.
  return part === 'hour' ? h : part === 'minute' ? min : part === 'second' ? s : 0
}

export function getTimePickerTime(id: string): string {
  const time = chosenTime(id)
  return time ? formatDateParts(time).time : ''
}

/**
 * Opens the picker by clicking its element on the page; without an element of that id, nothing
 * happens.
 */
export const openTimePickerDialog = (id: string): void =>
  document.getElementById(`time-picker-${id}`)?.click()

const chosenTime = (id: string) => getWidgetAttributes<PickerAttributes>(id)?.timeStamp
