import { expect, test } from 'vitest'

import { openWork, runProgram, widgetRecord } from '../openWork.ts'

test('a switch tells of changes alone', () => {
  openWork([widgetRecord({ id: 'SWITCH_WIDGET_1', attributes: { value: false } })])
  const states = runProgram(`
    const states = []
    for (const id of ['SWITCH_WIDGET_1', 'GONE']) {
      Tovi.argsOnSwitchWidgetChange(id, (state) => states.push(state))
      for (const state of [false, true, true]) Tovi.setSwitchWidgetState(id, state)
    }
    return states`)
  expect(states).toEqual([true])
})
