import { expect, test } from 'vitest'

import {
  checkGeneratedCode,
  loadProgramRules,
  type ProcedureNotes,
} from '#editor/blocklang/checks/generatedCode.ts'

import { block, type SavedBlock } from '../../../samples/source/savedBlocks.ts'
import { screenRecord, watchLog } from '../../player/openWork.ts'
import { compile } from './runBlocks.ts'

await loadProgramRules()
const screen = screenRecord({ id: 'SCREEN_1', widgetIds: ['BUTTON_1'] })
const FIND = '$SCREEN_1_find'

/** Checks a function of these steps, and the steps as a handler has them. */
function check(steps: SavedBlock[], handler: SavedBlock[] = []) {
  const notes: ProcedureNotes = new Map([
    [FIND, { blockId: 'F', hasReturn: true, consistentReturn: true }],
  ])
  const body = block('procedures_2_defnoreturn', { NAME: 'find', STACK: steps }, { id: 'F' })
  const hat = `Tovi.onOpen(async function() {\n${compile(handler)}});\n`
  checkGeneratedCode(hat, compile(body), notes, screen, ['TIMER_1'])
  return notes.get(FIND)?.consistentReturn
}

const leave = (type = 'break_loop') => block(type, {}, { id: 'B' })
const giveAs = (id: string) => block('procedures_2_return_value', { VALUE: 1 }, { id })
const give = giveAs('R')
const loop = (...steps: SavedBlock[]) => block('loop_finitely', { TIMES: 3, DO: steps })
const choose = (ways: Record<string, SavedBlock[]>) =>
  block('controls_if', { IF0: block('logic_boolean', { BOOL: 'TRUE' }), ...ways })
const when = (...steps: SavedBlock[]) => choose({ DO0: steps })

test.each<[string, SavedBlock[], SavedBlock[], { message: string; blockId: string }]>([
  ['a return in a handler', [], [when(give)], { message: 'returnNotInFunction', blockId: 'R' }],
  ['leaving no loop', [], [when(leave())], { message: 'loopControlOutsideLoop', blockId: 'B' }],
  [
    'going on with no loop',
    [loop(give), leave('continue_loop')],
    [],
    { message: 'loopControlOutsideLoop', blockId: 'B' },
  ],
])('%s is refused, and the block is named', (_, steps, handler, fault) => {
  let error: unknown
  try {
    check(steps, handler)
  } catch (thrown) {
    error = thrown
  }
  expect(error).toMatchObject({ screenId: 'SCREEN_1', ...fault })
})

test.each<[string, SavedBlock[], boolean]>([
  ['always', [give], true],
  ['in a loop, else at the end', [loop(when(give), leave()), giveAs('S')], true],
  ['on both ways', [choose({ DO0: [give], ELSE: [giveAs('S')] })], true],
  ['on one way', [choose({ DO0: [give], ELSE: [] })], false],
  ['in a loop only', [loop(when(give))], false],
])('a function that gives a value %s', (_, steps, isConsistent) => {
  expect(check(steps)).toBe(isConsistent)
})

test('blocks whose widget is gone are told, and stop nothing', () => {
  const log = watchLog()
  const hat = ['BUTTON_1', 'TIMER_1', 'GONE']
    .map((id) => `/* blockId=${id}block;blockType=widget_set;widgetId=${id} */ set();\n`)
    .join('\n')
  checkGeneratedCode(hat, '', new Map(), screen, ['TIMER_1'])
  expect(log).toEqual([
    {
      type: 'warning',
      message: '%{TOVI_player/widgetNotExists}',
      screenId: 'SCREEN_1',
      blockId: 'GONEblock',
    },
  ])
})
