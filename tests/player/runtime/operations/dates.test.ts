import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { answerOf, openWork, widgetRecord } from '../../openWork.ts'

beforeEach(() => void vi.useFakeTimers({ now: new Date(2024, 4, 5, 8, 3, 9) }))
afterEach(() => void vi.useRealTimers())

test('the clock reads the local time, and Sunday is day 7', () => {
  expect(answerOf('getCurrentFormatDateTime()')).toBe('2024-05-05 08:03:09')
  expect(answerOf('getCurrentDay()')).toBe(7)
  expect(answerOf('getCurrentDayName()')).toBe('星期日')
})

test.each([
  ['2024-05-01 08:00:00', '2024-05-01', true],
  ['2024/05/01 08:00:00', '2024-05-01', true],
  ['2024-05-01', '2024/05/01 08:00:00', true],
  ['2024-05-01 08:00:00', '2024/05/01', false],
  ['08:00:00', '2024-05-01 08:00:00', true],
  ['2024-05-01', '2024/05/01', false],
  ['2024-05-01', '08:00:00', ''],
  ['2024-5-1', '2024-5-1', ''],
])('comparing %s with %s gives %j', (a, b, result) => {
  expect(answerOf(`checkDateIsEqual('${a}', '${b}')`)).toBe(result)
})

test.each([
  ['2024-05-02', '2024-05-01', 'days', 1],
  ['2024-05-02', '2024-05-01', 'month', 0.03],
  ['2024-05-01', '2024-05-02', 'hour', -24],
  ['10:00:00', '09:30:00', 'minute', 30],
  ['2024-05-05 00:00:01', '00:00:00', 'second', 1],
  ['2024-05-02', '2024-05-01', 'weeks', ''],
  ['2024-05-02', 'tomorrow', 'days', undefined],
])('from %s back to %s in %s gives %j', (a, b, unit, result) => {
  expect(answerOf(`getDateOperation('${a}', '${b}', '${unit}')`)).toBe(result)
})

test.each([
  ['Europe/Berlin', '2027-04-03', '2027-03-20', 14],
  ['Asia/Shanghai', '2024-05-01', '1988-07-15', 13074],
  // It begins at midnight there: that day has no 00:00.
  ['Africa/Cairo', '2027-05-01', '2027-04-30', 1],
])('in %s summer time leaves the days between %s and %s whole', (zone, a, b, days) => {
  vi.stubEnv('TZ', zone)
  const [whole, hours] = ['days', 'hour'].map((unit) =>
    answerOf(`getDateOperation('${a}', '${b}', '${unit}')`),
  )
  vi.unstubAllEnvs()
  expect(whole).toBe(days)
  // The hours are those that have really gone by.
  expect(hours).not.toBe(days * 24)
})

test('pickers answer with what was chosen, to the second', () => {
  const timeStamp = new Date(2023, 11, 31, 23, 5, 7).getTime()
  openWork([
    widgetRecord({ id: 'DATE_PICKER_WIDGET_1', attributes: { timeStamp } }),
    widgetRecord({ id: 'TIME_PICKER_WIDGET_1', attributes: { timeStamp } }),
    widgetRecord({ id: 'DATE_PICKER_WIDGET_2' }),
  ])
  expect(answerOf("getDatePickerDate('DATE_PICKER_WIDGET_1')")).toBe('2023-12-31')
  expect(answerOf("getDatePickerValue('DATE_PICKER_WIDGET_1', 'month')")).toBe(12)
  expect(answerOf("getTimePickerTime('TIME_PICKER_WIDGET_1')")).toBe('23:05:07')
  expect(answerOf("getDatePickerValue('DATE_PICKER_WIDGET_2', 'month')")).toBe(0)
  expect(answerOf("getDatePickerDate('DATE_PICKER_WIDGET_2')")).toBe('')
})
