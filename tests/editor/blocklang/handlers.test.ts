/*
 * Compiles event handler blocks and navigation blocks, runs them in an opened work and looks at
 * what they print or which screen the store ends on. Each test starts from a new work with three
 * screens, the middle one open, and a new log, so nothing carries over. Handlers are set off
 * either by blocks that send broadcasts or by emitting the player's own events.
 */
import { beforeEach, expect, test } from 'vitest'

import type { RuntimeLogRecord } from '#player/core/runtimeLog.ts'
import { getStore } from '#player/core/store.ts'
import * as Tovi from '#player/operations.ts'

import { block, type SavedBlock, text } from '../../../samples/source/savedBlocks.ts'
import { openWork, runProgram, screenRecord, watchLog } from '../../player/openWork.ts'
import { compile, printsOf } from './runBlocks.ts'

/**
 * Replaced before each test. The helper below reads the variable at call time, so it sees the
 * current log.
 */
let log: RuntimeLogRecord[]
const printed = () => log.map(({ message }) => message.trim())

beforeEach(() => {
  // Opening the middle of three screens leaves both a previous and a next one to navigate to.
  const screenList = ['SCREEN_0', 'SCREEN_1', 'SCREEN_2'].map((id) => screenRecord({ id }))
  openWork([], { screenList, initialScreenId: 'SCREEN_1', variableMap: { L: ['news', 'sport'] } })
  log = watchLog()
})

const print = (VALUE: SavedBlock) => block('console_log', { VALUE })
const broadcast = (name: string) => block('broadcast_input', { BROADCAST: name })
const ARRAY = block('array_get', { ARRAY: 'L' })
/**
 * Counted from 1, so this gives "news", the same name that the first receiver has chosen from its
 * menu.
 */
const firstItem = block('array_get_item', { ARRAY, ITEM_POS: 'nth', INDEX: 1 })

test('a broadcast is heard by its name, which may be computed', async () => {
  // The name may be a menu block, any other value block, or an empty list for a slot left free.
  const receive = (BROADCAST: SavedBlock | SavedBlock[], word: string) =>
    block('broadcast_on_receive', { BROADCAST, DO: [print(text(word))] })
  runProgram(
    compile(
      receive(broadcast('news'), 'chosen'),
      receive(firstItem, 'computed'),
      receive(broadcast('sport'), 'other'),
      receive([], 'nothing'),
    ),
  )
  const steps = [
    block('sleep', { SECONDS: 1 }),
    block('broadcast_send_and_wait', { BROADCAST: broadcast('news') }),
    block('broadcast_send_and_wait', { BROADCAST: [] }),
  ]
  // "news" reaches the receiver that chose it and the one that computes it. The send without a
  // name reaches the receiver without a name, and the one for "sport" stays silent.
  expect(await printsOf(steps)).toEqual(['chosen', 'computed', 'nothing'])
})

test('handlers hear what opens and touches their screen, and where the app goes', async () => {
  runProgram(
    compile(
      block('screen_on_open', { DO: [print(text('opened'))] }),
      block('screen_on_open_get_param', {
        PARAMETER: block('screen_on_open_get_param_value'),
        DO: [print(block('screen_on_open_get_param_value'))],
      }),
      block('screen_on_press', {
        PRESS_EVENT: 'pressOut',
        POSITION_X: block('screen_on_press_positionX'),
        POSITION_Y: block('screen_on_press_positionY'),
        DO: [print(block('screen_on_press_positionY'))],
      }),
      block('app_on_switch_background', { APP_STATE: 'active', DO: [print(text('active'))] }),
      block('screen_on_open', { DO: [] }),
    ),
  )
  Tovi.emitScreenOpen('SCREEN_1', 'hello')
  // The handlers belong to SCREEN_1, so "elsewhere" must not turn up in the log.
  Tovi.emitScreenOpen('SCREEN_2', 'elsewhere')
  Tovi.emitScreenPressOut('SCREEN_1', 12, 34)
  Tovi.emitAppActive()
  // Sorted, so that the order in which the handlers get their turn doesn't matter. The press
  // handler prints Y, hence 34 and not 12, and the handler with an empty body adds no line.
  await expect.poll(() => printed().sort()).toEqual(['34', 'active', 'hello', 'opened'])
})

const next = block('screen_input', { SCREEN_ID: 'nextScreen' })
const PARAMETER = text('hi')

// All rows start on SCREEN_1. A plain number counts screens from 1, so 1 leads to SCREEN_0, and a
// step that passes no parameter leaves an empty text.
test.each<[SavedBlock, screenId: string, param: unknown]>([
  [block('screen_navigate_to', { SCREEN_ID: 'prevScreen' }), 'SCREEN_0', ''],
  [block('screen_navigate_to_by_value', { SCREEN_ID: 'SCREEN_2', PARAMETER }), 'SCREEN_2', 'hi'],
  [block('new_screen_navigate_to', { SCREEN_ID: next }), 'SCREEN_2', ''],
  [block('new_screen_navigate_to', { SCREEN_ID: 1 }), 'SCREEN_0', ''],
  [block('new_screen_navigate_to_by_value', { SCREEN_ID: next, PARAMETER }), 'SCREEN_2', 'hi'],
])('%o leads to %s', async (step, currentScreenId, currentScreenParam) => {
  await printsOf([step])
  expect(getStore().getState()).toMatchObject({ currentScreenId, currentScreenParam })
})
