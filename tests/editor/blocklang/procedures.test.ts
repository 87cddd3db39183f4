/*
 * Compiles function blocks together with steps that call them, and checks what the steps print.
 * The small builders make definitions, calls and returns as saved blocks, so each test reads like
 * a short program. The last test looks at the generated text itself, because the checks rely on
 * the comments in it.
 */
import { expect, test } from 'vitest'

import { block, type SavedBlock, text } from '../../../samples/source/savedBlocks.ts'
import { compile, printsOf } from './runBlocks.ts'

const print = (value: SavedBlock) => block('console_log', { VALUE: value })
const give = (value: SavedBlock | number) => block('procedures_2_return_value', { VALUE: value })
const call = (name: string, args: Record<string, SavedBlock | number> = {}) =>
  block('procedures_2_callreturn', { NAME: name, ...args })
/**
 * Parameters become the numbered inputs PARAMS0, PARAMS1 and so on, in the order of the list; a
 * call fills them by position through ARG0, ARG1.
 */
const define = (name: string, params: string[], ...steps: SavedBlock[]) => {
  const slots = params.map((param, index) => [
    `PARAMS${index}`,
    block('procedures_2_stable_parameter', { param_name: param }),
  ])
  return block('procedures_2_defnoreturn', {
    NAME: name,
    ...Object.fromEntries(slots),
    STACK: steps,
  })
}
const param = (name: string) => block('procedures_2_parameter', { param_name: name })
const yes = block('logic_boolean', { BOOL: 'TRUE' })

test('a return inside loops ends the whole function', async () => {
  // The same block serves as the loop's variable and as a value inside its body.
  const counter = block('controls_for_value')
  const isFound = block('logic_compare', { A: counter, OP: 'EQ', B: 3 })
  const search = block('controls_for_closed_range', {
    VALUE: counter,
    FROM: 1,
    TO: 9,
    BY: 1,
    DO: [
      print(counter),
      block('controls_if', {
        IF0: isFound,
        DO0: [block('loop_infinitely', { DO: [give(counter)] })],
      }),
    ],
  })
  const find = define('找', [], search, give(text('没有')))
  // The loop prints 1, 2 and 3, then the return from within the endless inner loop hands 3 to the
  // caller, which prints it. A return that left only the inner loop would go on to 4.
  expect(await printsOf([print(call('找'))], find)).toEqual(['1', '2', '3', '3'])
})

test.each(['wait_until', 'loop_conditionally'])(
  '%s asks its condition once a turn',
  async (type) => {
    // The condition prints each time it is asked, so the log counts the evaluations. One line is
    // right here, as the answer is yes at once.
    const ask = define('ask', [], print(text('asked')), give(yes))
    const waiting = block(type, { CONDITION: call('ask'), DO: [block('break_loop')] })
    expect(await printsOf([waiting], ask)).toEqual(['asked'])
  },
)

// Besides plain names, these are reserved words and names that mean something else in JavaScript
// or in programs. The second parameter shows that odd names don't disturb their neighbours.
test.each([
  'x',
  '名字',
  'new',
  'let',
  'await',
  'arguments',
  'Tovi',
  'arrayCurrentItem',
  'undefined',
])('a parameter may be called "%s"', async (name) => {
  const twice = define('twice', [name, 'b'], print(param(name)), print(param('b')))
  const run = block('procedures_2_callnoreturn', { NAME: 'twice', ARG0: 1, ARG1: 2 })
  expect(await printsOf([run], twice)).toEqual(['1', '2'])
})

test('a disabled argument leaves the others in their places', async () => {
  const off = block('text', { TEXT: 'off' }, { disabled: true })
  const show = define('show', ['a', 'b'], print(param('a')), print(param('b')))
  const run = block('procedures_2_callnoreturn', { NAME: 'show', ARG0: off, ARG1: 2 })
  // The first argument has to arrive as undefined. If it were dropped from the call, 2 would slide
  // into the place of a.
  expect(await printsOf([run], show)).toEqual(['undefined', '2'])
})

test('the checks find each return and each parameter by a comment of its own', () => {
  const result = block('procedures_2_parameter', { param_name: 'x' }, { id: 'P' })
  const back = block('procedures_2_return_value', { VALUE: result }, { id: 'R' })
  const body = block('procedures_2_defnoreturn', { NAME: '计算', STACK: [back] }, { id: 'D' })
  // The function's name carries the screen id and the UTF-8 bytes of 计算, each written as $ and two
  // hex digits. The returned value has a comment of its own after the return's, so a fault at x
  // leads to P and not to R.
  expect(compile(body)).toBe(
    `/* blockId=D;blockType=procedures_2_defnoreturn */ async function $SCREEN_1_$E8$AE$A1$E7$AE$97() {
  /* blockId=R;blockType=procedures_2_return_value */ return /* blockId=R;blockType=procedures_2_return_value */ x /* blockId=P;blockType=procedures_2_parameter */;
}
`,
  )
})
