// The phone's clock, and dates written as texts. All times are local.
import { formatDateParts } from '#base/dates.ts'
import { roundToTwoDecimals } from '#base/numbers.ts'

import { readDateText } from '../dateTexts.ts'

export const getCurrentFormatDateTime = (): string => formatDateParts().dateTime
export const getCurrentFormatDate = (): string => formatDateParts().date
export const getCurrentFormatTime = (): string => formatDateParts().time
export const getCurrentYear = (): number => formatDateParts().y
export const getCurrentMonth = (): number => formatDateParts().m
export const getCurrentDate = (): number => formatDateParts().d
export const getCurrentHour = (): number => formatDateParts().h
export const getCurrentMinute = (): number => formatDateParts().min
export const getCurrentSecond = (): number => formatDateParts().s

/** From Monday, 1, to Sunday, 7. */
export const getCurrentDay = (): number => new Date().getDay() || 7

export const getCurrentDayName = (locale = 'zh-CN'): string =>
  (locale === 'en-US' ? ENGLISH_DAYS : CHINESE_DAYS)[new Date().getDay()]!

const CHINESE_DAYS = ['星期日', '星期一', '星期二', '星期三', '星期四', '星期五', '星期六']
const ENGLISH_DAYS = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday']

/** Compares texts, so 2024-05-01 is not 2024/05/01; the empty text for what can't be compared. */
export function checkDateIsEqual(a: unknown, b: unknown): boolean | '' {
  const [first, second] = [readDateText(a), readDateText(b)]
  if (!first || !second) return ''
  if (first.form === second.form) return a === b
  if (first.form === 'dateTime') return formatDateParts(first.moment)[second.form] === b
  if (second.form === 'dateTime') return formatDateParts(second.moment)[first.form] === a
  return ''
}

/** How much later the first date is than the second, in the unit. */
export function getDateOperation(a: unknown, b: unknown, unit: unknown): number | '' | undefined {
  // One clock for both: around midnight two would differ by a day.
  const now = new Date()
  const [first, second] = [readDateText(a, now), readDateText(b, now)]
  if (!first || !second) return undefined
  const difference = first.moment.getTime() - second.moment.getTime()
  if (unit === 'second') return difference / 1000
  const unitMs = UNITS_MS.get(unit)
  if (unitMs === undefined) return ''
  const evenDifference = first.evenTime - second.evenTime
  return roundToTwoDecimals((unitMs < DAY_MS ? difference : evenDifference) / unitMs)
}

const MINUTE_MS = 60 * 1000
const HOUR_MS = 60 * MINUTE_MS
const DAY_MS = 24 * HOUR_MS

/** A month always has 30 days here, and a year 12 of them. */
const UNITS_MS = new Map<unknown, number>([
  ['minute', MINUTE_MS],
  ['hour', HOUR_MS],
  ['days', DAY_MS],
  ['month', 30 * DAY_MS],
  ['year', 12 * 30 * DAY_MS],
])
