import { formatDateParts } from '#base/dates.ts'
import { emits, registersFor } from '#player/core/eventPairs.ts'
import { getWidgetAttributes } from '#player/runtime/widgetAccess.ts'

import type { PickerAttributes } from '../shared/pickers/pickerModel.ts'

export const argsOnDatePickerSelectDone = registersFor('DATA_PICKER_SELECT_DONE')
export const emitDatePickerSelectDone = emits<
  [date: string, year: number, month: number, day: number]
>('DATA_PICKER_SELECT_DONE', 4)

/** 0 for an unknown part, and while no date is chosen. */
export function getDatePickerValue(id: string, part: unknown): number {
  const time = chosenTime(id)
  if (!time) return 0
  const { y, m, d } = formatDateParts(time)
  return part === 'year' ? y : part === 'month' ? m : part === 'date' ? d : 0
}

export function getDatePickerDate(id: string): string {
  const time = chosenTime(id)
  return time ? formatDateParts(time).date : ''
}

export const openDatePickerDialog = (id: string): void =>
  document.getElementById(`date-picker-${id}`)?.click()

const chosenTime = (id: string) => getWidgetAttributes<PickerAttributes>(id)?.timeStamp
