interface DateText {
  form: 'dateTime' | 'date' | 'time'
  moment: Date
  /** In milliseconds, as if each day had 24 hours. Where summer time begins or ends it hasn't. */
  evenTime: number
}

const DATE = String.raw`([1-9]\d{3})[-/](0[1-9]|1[0-2])[-/](0[1-9]|[12]\d|3[01])`
const TIME = String.raw`([01]\d|2[0-3]):([0-5]\d):([0-5]\d)`

const DATE_TIME_PATTERN = new RegExp(`^${DATE}\\s${TIME}$`)
const DATE_PATTERN = new RegExp(`^${DATE}$`)
const TIME_PATTERN = new RegExp(`^${TIME}$`)

/** Reads 2024-05-01 08:00:00, 2024/05/01 and 08:00:00; a time alone is meant for the day of `now`. */
export function readDateText(text: unknown, now = new Date()): DateText | undefined {
  if (typeof text !== 'string') return undefined
  const date = DATE_PATTERN.exec(text)
  if (date) return { form: 'date', ...timesOf(numbersOf(date)) }
  const time = TIME_PATTERN.exec(text)
  if (time) {
    const today = [now.getFullYear(), now.getMonth() + 1, now.getDate()]
    return { form: 'time', ...timesOf([...today, ...numbersOf(time)]) }
  }
  const dateTime = DATE_TIME_PATTERN.exec(text)
  return dateTime ? { form: 'dateTime', ...timesOf(numbersOf(dateTime)) } : undefined
}

const numbersOf = (match: RegExpExecArray) => match.slice(1).map(Number)

/** A day that its month lacks, such as 2024-02-30, is counted on into the next. */
function timesOf([year = 0, month = 1, day = 1, hour = 0, minute = 0, second = 0]: number[]) {
  const parts = [year, month - 1, day, hour, minute, second] as const
  return { moment: new Date(...parts), evenTime: Date.UTC(...parts) }
}
