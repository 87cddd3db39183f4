import { expect, test } from 'vitest'

import { formatPrintValue, toJsonText, toNumber, toText, valueToText } from '#base/values.ts'

const selfHeld: Record<string, unknown> = { name: 'a' }
selfHeld.self = selfHeld
const selfHeldList: unknown[] = [1]
selfHeldList.push(selfHeldList)
const throughList = { list: [] as unknown[] }
throughList.list.push(throughList)
const hostile = { toString: 1, valueOf: 'x' }

test.each([
  ['1,2,3,', [1, [2, 3], null]],
  ['[object Object]', { a: 1 }],
  ['[object Object]', [hostile]],
  ['1e+21', 1e21],
  ['1e-7', 0.0000001],
  ['0', -0],
  ['undefined', undefined],
  ['1,', selfHeldList],
])('a value reads as the text "%s"', (text, value) => {
  expect(toText(value)).toBe(text)
})

test.each([
  [7, ' 7\u3000'],
  [0, ''],
  [26, '0x1A'],
  [NaN, '-0x1A'],
  [5, [5]],
  [0, null],
  [NaN, undefined],
  [NaN, hostile],
])('a value reads as the number %d', (number, value) => {
  expect(toNumber(value)).toBe(number)
})

test.each([
  ['{"1":[null],"2":"x","b":null}', { b: NaN, 2: 'x', a: undefined, 1: [undefined] }],
  ['{"name":"a","self":{...}}', selfHeld],
  ['[1,[...]]', selfHeldList],
  ['{"list":[[...]]}', throughList],
  ['null', undefined],
])('the JSON text of a value is %s', (text, value) => {
  expect(toJsonText(value)).toBe(text)
})

test('a widget shows a dictionary as JSON, a list as its text, nothing as the empty text', () => {
  expect([{ a: 1 }, [1, 2], null, undefined, false].map(valueToText)).toEqual([
    '{"a":1}',
    '1,2',
    '',
    '',
    'false',
  ])
})

test('prints give every member a line, also in a value that holds itself', () => {
  expect(formatPrintValue([1, { a: [] }])).toBe('[\n  1,\n  {\n    "a": []\n  }\n]')
  expect(formatPrintValue({ ...selfHeld, list: [1], none: undefined })).toBe(
    '{\n  "name": "a",\n  "self": {\n    "name": "a",\n    "self": {...}\n  },\n  "list": [\n    1\n  ]\n}',
  )
  expect(formatPrintValue('a "b"')).toBe('a "b"')
})
