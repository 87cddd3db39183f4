/*
 * Runs program calls against a single opened button, without drawing it, and checks the attributes
 * and log records they leave. The packages are registered once for the module, while the work, the
 * widget instance and the log are made anew before each test, so no case sees another's changes.
 */
import { beforeEach, expect, test } from 'vitest'

import type { RuntimeLogRecord } from '#player/core/runtimeLog.ts'
import { registerWidgetPackages } from '#player/registerWidgetPackages.ts'
import { getWidgetAttributes } from '#player/runtime/widgetAccess.ts'
import { createDeviceWidgetInstances } from '#player/workWidgets.ts'

import { openWork, runProgram, watchLog, widgetRecord } from '../openWork.ts'

registerWidgetPackages()

const ID = 'NEW_BUTTON_WIDGET_1'

let log: RuntimeLogRecord[]

beforeEach(() => {
  const widget = widgetRecord({
    id: ID,
    attributes: { maxFontSize: 60, backgroundMode: 'IMAGE', backgroundColor: '#B8DFFF' },
  })
  openWork([widget])
  createDeviceWidgetInstances({ [ID]: widget })
  log = watchLog()
})

// 12.4 is accepted and stored as 12. 11.4 and 81 are refused with a message, and the 60 from the
// setup stays.
test.each([
  [12.4, 12, ''],
  [11.4, 60, '嵌入积木数值超过取值范围'],
  [81, 60, '嵌入积木数值超过取值范围'],
])('the largest font size %d makes it %d', (size, result, message) => {
  // The call is not awaited, so the attribute has to be changed by the time it returns.
  runProgram(`Tovi.setProperty('${ID}', 'maxFontSize', ${size})`)
  expect(getWidgetAttributes(ID)?.maxFontSize).toBe(result)
  expect(log.map((record) => record.message)).toEqual(message ? [message] : [])
})

test('a template comes although its colour is none', async () => {
  // 'rot' is refused as a colour, yet mode and template still change; the old background colour
  // stays.
  await runProgram(`return Tovi.callMethod('${ID}', 'setTemplateMode', 'CIRCLE_OUTLINE', 'rot')`)
  expect(getWidgetAttributes(ID)).toMatchObject({
    backgroundMode: 'TEMPLATE',
    templateMode: 'CIRCLE_OUTLINE',
    backgroundColor: '#B8DFFF',
  })
  expect(log).toMatchObject([{ message: '%{TOVI_player/argNotColor}' }])
})
