interface DateTimeParts {
  dateTime: string
  date: string
  time: string
  y: number
  m: number
  d: number
  h: number
  min: number
  s: number
}

/** Local time; now, when no time is given or it is 0. */
export function formatDateParts(time?: number | string | Date): DateTimeParts {
  return partsOf(time ? new Date(time) : new Date())
}

/** The same to the minute: its seconds are always 0. */
export function getDateTimeParts(time?: number | string): DateTimeParts {
  const moment = time ? new Date(time) : new Date()
  moment.setSeconds(0)
  return partsOf(moment)
}

function partsOf(moment: Date): DateTimeParts {
  const [y, m, d] = [moment.getFullYear(), moment.getMonth() + 1, moment.getDate()]
  const [h, min, s] = [moment.getHours(), moment.getMinutes(), moment.getSeconds()]
  const date = [y, twoDigits(m), twoDigits(d)].join('-')
  const time = [h, min, s].map(twoDigits).join(':')
  return { dateTime: `${date} ${time}`, date, time, y, m, d, h, min, s }
}

const twoDigits = (number: number) => String(number).padStart(2, '0')
