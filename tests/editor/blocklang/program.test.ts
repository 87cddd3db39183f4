/*
 * Tests the small text helpers behind generated programs: conditions, block comments, mutations,
 * parameter names and quoted texts. Where the meaning of the code counts more than its wording,
 * the generated piece is run and its result compared.
 */
import { expect, test } from 'vitest'

import { parseBlockInfoComment } from '#editor/blocklang/program/blockInfo.ts'
import {
  booleanConditionThunk,
  eventParamName,
  quoteJson,
} from '#editor/blocklang/program/callTexts.ts'
import { readMutationAttributes } from '#editor/blocklang/program/mutationAttributes.ts'

import { runProgram } from '../../player/openWork.ts'

// Truth differs from JavaScript's: of these values just false and zero count as false, while NaN,
// an empty text and undefined count as true.
test.each([
  ['true', true],
  ['false', false],
  ['0', false],
  ['-0', false],
  ['NaN', true],
  ['""', true],
  ['[]', true],
  ['undefined', true],
])('as a condition %s counts as %s', async (code, truth) => {
  expect(await runProgram(`return (${booleanConditionThunk(code, true)})()`)).toBe(truth)
  // With false as its second argument the helper gives the opposite answer, for waiting or looping
  // on a condition that must not hold.
  expect(await runProgram(`return (${booleanConditionThunk(code, false)})()`)).toBe(!truth)
})

test('the comment of a block is found from the place of a fault', () => {
  const program = `/* blockId=a;blockType=hat */ Tovi.on(async function() {
  /* blockId=b;blockType=sleep */ await wait(1);
  /* blockId=c;blockType=broken */ break;
});
`
  const blockAt = (line: number, column: number) =>
    parseBlockInfoComment(program, { line, column }).get('blockId')
  expect(blockAt(2, 35)).toBe('b')
  // A comment that begins right there counts.
  expect(blockAt(3, 2)).toBe('c')
  expect(blockAt(4, 1)).toBe('c')
  // Without a place, the first comment of the program is taken.
  expect(parseBlockInfoComment(program)).toEqual(
    new Map([
      ['blockId', 'a'],
      ['blockType', 'hat'],
    ]),
  )
  expect(parseBlockInfoComment('1 + 1')).toEqual(new Map())
})

test('mutations are read as the page writes them', () => {
  const text =
    '<mutation xmlns="http://www.w3.org/1999/xhtml" event="onA&quot;&lt;&amp;amp;&#xA;" items="2"><x items="3"></x></mutation>'
  // Entities are decoded once: &amp;amp; becomes &amp; and not a bare ampersand. The items of the
  // nested x element must not replace those of the mutation, hence 2 and not 3.
  expect(readMutationAttributes(text)).toMatchObject({ event: 'onA"<&amp;\n', items: '2' })
  expect(readMutationAttributes('')).toEqual({})
})

test.each(['step-count', '步数', 'a b', '😀'])('an event may bring a value named "%s"', (key) => {
  const name = eventParamName(key)
  // Running a function with this parameter proves the name to be a valid identifier, whatever
  // spelling the helper chose.
  expect(runProgram(`return ((${name}) => ${name})(1)`)).toBe(1)
})

test('texts with the rare line ends stay texts of older browsers', () => {
  // JavaScript before ES2019 ends a line at U+2028 and U+2029 even inside a string literal, so
  // both have to be written as escapes.
  expect(quoteJson('a\u2028\u2029"')).toBe('"a\\u2028\\u2029\\""')
})
