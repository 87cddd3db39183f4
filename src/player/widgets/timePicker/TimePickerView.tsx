/*
 * Shows the time picker's field and passes a chosen time on to the program. The choice goes to the
 * shared storing step together with a callback, which emits the time as text and in its three
 * parts.
 */
import { formatDateParts, getDateTimeParts } from '#base/dates.ts'
import type { WidgetRecord } from '#work/records.ts'

import { PickerField, type PickerFieldProps } from '../shared/pickers/PickerField.tsx'
import { storeChoice } from '../shared/pickers/storeChoice.ts'
import { emitTimePickerSelectDone } from './timePickerOperations.ts'

export function TimePickerView({ widget }: { widget: WidgetRecord }) {
  const choose = (timeStamp: number) => {
    const { time, h, min, s } = getDateTimeParts(timeStamp)
    storeChoice(widget, timeStamp, () => emitTimePickerSelectDone(widget.id, time, h, min, s))
  }
  return <TimePickerField widget={widget} onDatePickerChange={choose} />
}

interface Props extends PickerFieldProps {
  onDatePickerChange: (timeStamp: number) => void
}

/**
 * The field shows just the first five characters of the time; the event carries the text uncut.
 */
const TimePickerField = ({ onDatePickerChange, ...rest }: Props) => (
  <PickerField
    {...rest}
    kind="time"
    minWidth={106}
    format={(timeStamp) => formatDateParts(timeStamp).time.slice(0, 5)}
    onChange={onDatePickerChange}
  />
)
