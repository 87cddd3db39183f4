import { expect, test } from 'vitest'

import { block, type SavedBlock, text } from '../../../samples/source/savedBlocks.ts'
import { compile, printsOf } from './runBlocks.ts'

const print = (value: SavedBlock | number) => block('console_log', { VALUE: value })
const counter = () => block('controls_for_value')
const when = (condition: SavedBlock, ...steps: SavedBlock[]) =>
  block('controls_if', { IF0: condition, DO0: steps })
const isEqual = (a: SavedBlock, b: number) => block('logic_compare', { A: a, OP: 'EQ', B: b })
const count = (from: number, to: number, ...steps: SavedBlock[]) =>
  block('controls_for_closed_range', { VALUE: counter(), FROM: from, TO: to, BY: 1, DO: steps })

test.each<[string, SavedBlock[], string[]]>([
  ['repeats', [block('loop_finitely', { TIMES: 2, DO: [print(text('a'))] })], ['a', 'a']],
  ['counts down through the end', [count(3, 1, print(counter()))], ['3', '2', '1']],
  [
    'counts up to the end without it',
    [block('controls_for', { VALUE: counter(), FROM: 1, TO: 3, BY: 1, DO: [print(counter())] })],
    ['1', '2'],
  ],
  [
    'skips a pass, and leaves the inner loop alone',
    [
      count(
        1,
        2,
        block('loop_infinitely', { DO: [print(text('in')), block('break_loop')] }),
        when(isEqual(counter(), 1), block('continue_loop')),
        print(counter()),
      ),
    ],
    ['in', 'in', '2'],
  ],
  ['does nothing in an empty loop', [block('loop_infinitely', { DO: [] }), print(1)], ['1']],
  [
    'never begins a loop without a condition',
    [block('loop_conditionally', { CONDITION: [], DO: [print(1)] }), print(2)],
    ['2'],
  ],
  ['goes on with an empty input', [block('sleep', { SECONDS: [] }), print(1)], ['1']],
  [
    'prints what is there',
    [
      block(
        'new_console_log',
        { TYPE: 'WARNING', VALUE: text('a'), VALUE0: 1, VALUE1: [] },
        { mutation: '<mutation xmlns="http://www.w3.org/1999/xhtml" items="2"></mutation>' },
      ),
    ],
    ['a 1'],
  ],
])('a program %s', async (_, stack, printed) => {
  expect(await printsOf(stack)).toEqual(printed)
})

test('the editor finds the blocks of a program by its comments', () => {
  const sleep = block('sleep', { SECONDS: 1 }, { id: 'B' })
  expect(compile(block('loop_finitely', { TIMES: 20, DO: [sleep] }, { id: 'A' }))).toBe(
    `/* blockId=A;blockType=loop_finitely */ await asyncScheduler.loopFinitely(async function() {
  /* blockId=B;blockType=sleep */ await AsyncScheduler.sleep(1 * 1000);
}, 20);
`,
  )
})
