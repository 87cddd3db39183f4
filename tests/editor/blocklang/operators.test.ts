/*
 * Computes single value blocks and compares each result with a plain JavaScript value. The rows
 * cover arithmetic, logic, text and dates, with free slots and mixed types among them, and one
 * test runs them all through the same helper.
 */
import { expect, test } from 'vitest'

import { block, type SavedBlock, text } from '../../../samples/source/savedBlocks.ts'
import { valueOf } from './runBlocks.ts'

const yes = block('logic_boolean', { BOOL: 'TRUE' })
/**
 * Operands may be blocks or bare numbers, so calculations can be nested, as in 2 × (5 - 3).
 */
const calculate = (a: SavedBlock | number, OP: string, b: SavedBlock | number) =>
  block('math_operation', { A: a, OP, B: b })
/**
 * Without a second position the NUM1 input is left out altogether, which asks for one character. A
 * second position of 0 would be left out, too.
 */
const slice = (from: number, to?: number) =>
  block('text_slice', { STRING: text('abcdef'), NUM0: from, ...(to && { NUM1: to }) })

// Positions in a text count from 1, and a backward range reads backwards: 4 to 2 of "abcdef" gives
// "dcb". A free logic slot counts as false, a free slot in a join adds nothing, and splitting
// turns "1" into the number 1.
test.each<[string, SavedBlock, unknown]>([
  ['1 + "a"', calculate(1, 'ADD', text('a')), '1a'],
  ['2 × (5 - 3)', calculate(2, 'MULTIPLY', calculate(5, 'MINUS', 3)), 4],
  ['1 < 2', block('math_compare', { A: 1, OP: 'LT', B: 2 }), true],
  ['nothing and nothing', block('logic_operation', { A: [], OP: 'AND', B: [] }), false],
  ['nothing or true', block('logic_operation', { A: [], OP: 'OR', B: yes }), true],
  ['3 is odd', block('math_number_property', { NUMBER_TO_CHECK: 3, PROPERTY: 'ODD' }), true],
  ['the root of 9', block('math_complex_operation', { OP: 'ROOT', NUM: 9 }), 3],
  ['3.1 rounded up', block('math_round', { OP: 'CEIL', NUM: 3.1 }), 4],
  ['sin 30', block('math_trig', { OP: 'SIN', NUM: 30 }), 0.5],
  ['a number from 4 to 4', block('math_random_integer', { INPUT_A: 4, INPUT_B: 4 }), 4],
  ['64 ÷ 10, the rest', block('math_modulo', { DIVIDEND: 64, DIVISOR: 10 }), 4],
  ['3 goes into 9', block('math_check_divisible', { NUMBER_TO_CHECK: 9, DIVISOR: 3 }), true],
  ['the formula 1+2', block('math_calculate_expression', { INPUT: text('1+2') }), 3],
  ['character 2', slice(2), 'b'],
  ['characters 4 to 2', slice(4, 2), 'dcb'],
  ['texts and a free slot', block('text_join', { ADD0: text('a'), ADD1: 1, ADD2: [] }), 'a1'],
  ['the length of abc', block('text_get_length', { VALUE: text('abc') }), 3],
  ['abc with b', block('text_check_contain', { TEXT1: text('abc'), TEXT2: text('b') }), true],
  ['1,a', block('text_split_text', { STR_TO_SPLIT: text('1,a'), SPLIT_STR: text(',') }), [1, 'a']],
  ['"12"', block('text_convert_type', { ORIGINAL_VALUE: text('12'), TYPE: 'number' }), 12],
  ['two lines', block('text_multiline', { TEXT: 'a\nb' }), 'a\nb'],
  [
    'the hours of a day',
    block('date_get_date_minus_operation', {
      DATE_A: text('2026-03-02'),
      DATE_B: text('2026-03-01'),
      OPERATION_TYPE: 'hour',
    }),
    24,
  ],
])('the value of %s', async (_, value, expected) => {
  // The comparison of numbers is exact. Math.sin(Math.PI / 6) is 0.49999999999999994 in
  // JavaScript, so the sine of 30 degrees passes only if the block evens out such errors.
  expect(await valueOf(value)).toEqual(expected)
})
