/*
 * Calls the option operations of radio and checkbox groups from program text and compares return
 * values, remaining options and log records. Before each test a fresh work is opened with three
 * unselected options per group, and a new log is watched. `run` hands back what the call returns,
 * while `contents` and `messages` shorten state and log to strings that fit into the tables.
 */
import { beforeEach, expect, test } from 'vitest'

import type { RuntimeLogRecord } from '#player/core/runtimeLog.ts'
import { getWidgetAttributes } from '#player/runtime/widgetAccess.ts'

import { openWork, runProgram, watchLog, widgetRecord } from '../openWork.ts'

const RADIO = 'RADIO_WIDGET_1'
const CHECKBOX = 'CHECKBOX_WIDGET_1'

let log: RuntimeLogRecord[]

beforeEach(() => {
  const options = ['甲', '乙', '丙'].map((content) => ({ content, state: 'none' }))
  openWork([
    widgetRecord({ id: RADIO, title: '单选', attributes: { options } }),
    widgetRecord({ id: CHECKBOX, title: '多选', attributes: { options } }),
  ])
  log = watchLog()
})

const run = (call: string) => runProgram(`return Tovi.${call}`)
/**
 * Keeps what follows the last slash and drops the closing brace: a warning
 * '%{TOVI_player/argNotNumber}' becomes 'warning argNotNumber'.
 */
const messages = () => log.map(({ type, message }) => `${type} ${message.replace(/.*\/|\}$/g, '')}`)
const contents = (id: string) =>
  (getWidgetAttributes(id)!.options as { content: string }[]).map(({ content }) => content).join('')

// Positions count from 1. The string '2' is still read as 2, but logged as an error for radio and
// as a warning for checkbox. 1.5 finds nothing and stays silent, while 0 and NaN are reported.
// Without a selection the radio group warns and gives '', and the checkbox group gives an empty
// list silently.
test.each([
  [`getRadioWidgetOptionContentByIndex('${RADIO}', 2)`, '乙', []],
  [`getRadioWidgetOptionContentByIndex('${RADIO}', '2')`, '乙', ['error argNotNumber']],
  [`getCheckboxWidgetOptionContentByIndex('${CHECKBOX}', '2')`, '乙', ['warning argNotNumber']],
  [`getRadioWidgetOptionContentByIndex('${RADIO}', 1.5)`, '', []],
  [`getRadioWidgetOptionContentByIndex('${RADIO}', 0)`, '', ['warning indexOutOfRange']],
  [`getRadioWidgetOptionContentByIndex('${RADIO}', NaN)`, '', ['warning indexOutOfRange']],
  [
    `getRadioWidgetOptionContentByIndex('${RADIO}', 9)`,
    '',
    ['warning getExceedingTheMaximumLimitOfRadio'],
  ],
  [`getRadioWidgetSelectedOptionContent('${RADIO}')`, '', ['warning emptyContent']],
  [`getCheckboxWidgetSelectedOptionContent('${CHECKBOX}')`, [], []],
])('%s gives %j', (call, value, logged) => {
  expect(run(call)).toEqual(value)
  expect(messages()).toEqual(logged)
})

// A count of 2.5 keeps two options. 0 empties the group although it warns, NaN changes nothing,
// and -1 takes the last option away. Pushed content is cut to 200 characters.
test.each([
  [`deleteRadioWidgetOption('${RADIO}', 2)`, '甲丙', []],
  [`deleteRadioWidgetOption('${RADIO}', 0)`, '甲乙丙', ['warning indexOutOfRange']],
  [`deleteRadioWidgetOption('${RADIO}', 'x')`, '甲乙丙', ['warning indexOutOfRange']],
  [`setRadioWidgetOptionContent('${RADIO}', 1, '子')`, '子乙丙', []],
  [`pushOptionToRadioWidget('${RADIO}', '丁'.repeat(300))`, '甲乙丙' + '丁'.repeat(200), []],
  [`setRadioWidgetOptionCount('${RADIO}', 2.5)`, '甲乙', []],
  [`setRadioWidgetOptionCount('${RADIO}', 0)`, '', ['warning indexOutOfRange']],
  [`setRadioWidgetOptionCount('${RADIO}', NaN)`, '甲乙丙', ['warning indexOutOfRange']],
  [
    `setRadioWidgetOptionCount('${RADIO}', -1)`,
    '甲乙',
    ['warning setExceedingTheMaximumLimitOfRadio'],
  ],
])('after %s the options are %s', (call, left, logged) => {
  run(call)
  expect(contents(RADIO)).toBe(left)
  expect(messages()).toEqual(logged)
})

test('a group has eight options at most', () => {
  // The count is cut from 10 to 8 with a warning; the push into the full group then adds nothing
  // and warns with another message.
  run(`setCheckboxWidgetOptionCount('${CHECKBOX}', 10)`)
  expect(run(`getCheckboxWidgetOptionCount('${CHECKBOX}')`)).toBe(8)
  run(`pushOptionToCheckboxWidget('${CHECKBOX}', '丁')`)
  expect(run(`getCheckboxWidgetOptionCount('${CHECKBOX}')`)).toBe(8)
  expect(messages()).toEqual(['warning setExceedingTheMaximumLimitOfRadio', 'warning outMaxRange'])
})

test('handlers hear of a change alone, and find the new selection', () => {
  const heard: unknown[] = []
  // The program returns a function, so its handlers can push straight into the test's own array.
  const listen = runProgram(`return (heard) => {
    Tovi.argsOnRadioWidgetSelected('${RADIO}', (position, content) => {
      heard.push([position, content, Tovi.getRadioWidgetSelectedOptionIndex('${RADIO}')])
    })
    for (const event of ['Change', 'Selected', 'Unselected']) {
      Tovi['argsOnCheckboxWidget' + event]('${CHECKBOX}', (...args) => heard.push([event, ...args]))
    }
  }`) as (heard: unknown[]) => void
  listen(heard)

  // Selecting 2 a second time changes nothing and is not heard, so three calls give two entries.
  // The third item of each entry shows that the getter already knows the new selection inside the
  // handler.
  for (const position of [2, 2, 3]) {
    run(`setRadioWidgetOptionSelectedOrDisabled('${RADIO}', ${position}, 'selected')`)
  }
  // `splice(0)` also empties the array, so the checkbox part starts without the radio entries.
  expect(heard.splice(0)).toEqual([
    [2, '乙', 2],
    [3, '丙', 3],
  ])

  run(`setCheckboxWidgetOptionSelected('${CHECKBOX}', 1)`)
  run(`setCheckboxWidgetOptionSelected('${CHECKBOX}', 3)`)
  run(`setCheckboxWidgetOptionSelected('${CHECKBOX}', 3)`)
  run(`setCheckboxWidgetOptionUnselected('${CHECKBOX}', 1)`)
  // 'Change' names the one option that was touched; 'Selected' and 'Unselected' carry what is
  // selected afterwards. Taking back 1 therefore reports [3].
  expect(heard).toEqual([
    ['Change', 1, true],
    ['Selected', [1], ['甲']],
    ['Change', 3, true],
    ['Selected', [1, 3], ['甲', '丙']],
    ['Change', 1, false],
    ['Unselected', [3], ['丙']],
  ])
})
