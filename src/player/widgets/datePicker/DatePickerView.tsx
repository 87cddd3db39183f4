import { formatDateParts, getDateTimeParts } from '#base/dates.ts'
import type { WidgetRecord } from '#work/records.ts'

import { PickerField, type PickerFieldProps } from '../shared/pickers/PickerField.tsx'
import { storeChoice } from '../shared/pickers/storeChoice.ts'
import { emitDatePickerSelectDone } from './datePickerOperations.ts'

export function DatePickerView({ widget }: { widget: WidgetRecord }) {
  const choose = (timeStamp: number) => {
    const { date, y, m, d } = getDateTimeParts(timeStamp)
    storeChoice(widget, timeStamp, () => emitDatePickerSelectDone(widget.id, date, y, m, d))
  }
  return <DatePickerField widget={widget} onDatePickerChange={choose} />
}

interface Props extends PickerFieldProps {
  onDatePickerChange: (timeStamp: number) => void
}

export const DatePickerField = ({ onDatePickerChange, ...rest }: Props) => (
  <PickerField
    {...rest}
    kind="date"
    minWidth={155}
    format={formatDate}
    onChange={onDatePickerChange}
  />
)

function formatDate(timeStamp: number): string {
  const [year, month, day] = formatDateParts(timeStamp).date.split('-')
  return `${year}年${month}月${day}日`
}
