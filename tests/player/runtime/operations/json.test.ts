import { expect, test, vi } from 'vitest'

import { runProgram } from '../../openWork.ts'

test.each([
  [`jsonParseToObject('[{"a":1}]')`, [{ a: 1 }]],
  [`jsonParseToObject('5')`, 5],
  [`jsonParseToObject('')`, {}],
  [`jsonParseToObject({})`, {}],
  [`objectGetValue({ a: [1] }, 'a')`, [1]],
  [`objectGetValue(['x', 'y'], 1)`, 'y'],
  [`objectGetValue({ a: 0 }, 'a')`, ''],
  [`objectGetValue({}, 'constructor')`, ''],
  [`objectGetValue('text', 'length')`, ''],
  [`objectGetValue(undefined, 'a')`, ''],
])('%s gives %j', (call, value) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(runProgram(`return Tovi.${call}`)).toEqual(value)
})
