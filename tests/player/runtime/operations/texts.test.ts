/*
 * Runs the text operations as calls inside a program and compares what they return, above all for
 * odd input such as foreign digits, missing arguments and places outside the text.
 */
import { expect, test } from 'vitest'

import { runProgram } from '../../openWork.ts'

// Positions start at 1 and lose their fraction: from 4.9 to 2 means from 4 back to 2, which reads
// dcb. A missing text counts as the word undefined, hence the length 9. Split parts become numbers
// where they can, so 0x1A gives 26, but an empty part and one with a space stay text.
test.each([
  ["convertValueType('abc', 'number')", 'abc'],
  ["convertValueType('', 'number')", 0],
  ["convertValueType('١٢٫٥', 'number')", 12.5],
  ["convertValueType('-۱۰', 'number')", -10],
  ["convertValueType('२०२७', 'number')", 2027],
  ["convertValueType('５班', 'number')", '５班'],
  ["convertValueType('NaN', 'number')", NaN],
  ["convertValueType([NaN], 'number')", 'NaN'],
  ["convertValueType({ a: 1 }, 'number')", '[object Object]'],
  ["convertValueType({ a: 1 }, 'string')", '{"a":1}'],
  ["convertValueType([1, 'a'], 'string')", '1,a'],
  ["convertValueType('false', 'boolean')", true],
  ["concatStrings('a', 1, null, undefined, { b: 2 }, [3, 4])", 'a1{"b":2}3,4'],
  ['getStringLength()', 9],
  ["getStringLength('星期日')", 3],
  ["checkStringContain(12345, '34')", true],
  ["checkStringContain(['a', 1], '1')", false],
  ['checkStringContain([NaN], NaN)', true],
  [String.raw`checkStringContain('vi\u1EC7t', 'i\u1EB9\u0302')`, true],
  [String.raw`checkStringContain(['\u095C'], '\u0921\u093C')`, true],
  ["extractString('abcdef', 2)", 'b'],
  ["extractString('abcdef', 0)", ''],
  ["extractString('abcdef', 'x')", ''],
  ["extractString('abcdef', 2, 4)", 'bcd'],
  ["extractString('abcdef', 4.9, 2)", 'dcb'],
  ["extractString('abcdef', 0, 2)", 'ab'],
  ["extractString('abcdef', 5, Infinity)", 'ef'],
  ["extractString('abcdef', -3, -1)", ''],
  ["extractString('abcdef', 8, 9)", ''],
  ["splitString('a, 1,2,,007,0x1A', ',')", ['a', ' 1', 2, '', 7, 26]],
  ["splitString('1,2')", ['1,2']],
  ["splitString(123, '')", [1, 2, 3]],
])('%s gives %j', (call, result) => {
  expect(runProgram(`return Tovi.${call}`)).toEqual(result)
})
