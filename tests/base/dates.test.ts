import { expect, test } from 'vitest'

import { getDateTimeParts } from '#base/dates.ts'

test('the parts of a time leave the seconds out', () => {
  const time = new Date(2024, 2, 5, 9, 7, 45)
  expect(getDateTimeParts(time.getTime())).toEqual({
    dateTime: '2024-03-05 09:07:00',
    date: '2024-03-05',
    time: '09:07:00',
    y: 2024,
    m: 3,
    d: 5,
    h: 9,
    min: 7,
    s: 0,
  })
})
