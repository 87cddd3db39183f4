export interface DateTimeParts {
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

/** Local time to the minute; now, when no time is given. */
export function getDateTimeParts(time?: number | string): DateTimeParts {
  const moment = time ? new Date(time) : new Date()
  const [y, m, d] = [moment.getFullYear(), moment.getMonth() + 1, moment.getDate()]
  const [h, min, s] = [moment.getHours(), moment.getMinutes(), 0]
  const date = [y, twoDigits(m), twoDigits(d)].join('-')
  const timeText = [h, min, s].map(twoDigits).join(':')
  return { dateTime: `${date} ${timeText}`, date, time: timeText, y, m, d, h, min, s }
}

const twoDigits = (number: number) => String(number).padStart(2, '0')
