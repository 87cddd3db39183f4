import { beforeEach, expect, test } from 'vitest'

import { registerWidgetPackages } from '#player/registerWidgetPackages.ts'
import { getWidgetAttributes } from '#player/runtime/widgetAccess.ts'
import { addWidgetInstance } from '#player/runtime/widgetProperties.ts'
import { InputWidget } from '#player/widgets/input/inputPackage.ts'

import { openWork, runProgram, watchLog, widgetRecord } from '../openWork.ts'

registerWidgetPackages()

const ID = 'INPUT_WIDGET_1'

beforeEach(() => {
  openWork([widgetRecord({ id: ID, attributes: { backgroundMode: 'IMAGE', fontSize: 14 } })])
})

test('an empty error message is an error, a removed one is none', () => {
  const stateAfter = (statement: string) =>
    runProgram(`${statement}
      return [Tovi.checkIfInputWidgetHasErrorMessage('${ID}'), Tovi.getInputWidgetErrorMessage('${ID}')]`)
  const switchTo = (hasError: boolean) =>
    stateAfter(`Tovi.setProperty('${ID}', 'hasErrorMessage', ${hasError})`)
  expect(stateAfter('')).toEqual([false, ''])
  expect(stateAfter(`Tovi.setInputWidgetErrorMessage('${ID}')`)).toEqual([true, ''])
  expect(stateAfter(`Tovi.unsetInputWidgetErrorMessage('${ID}')`)).toEqual([false, ''])
  expect(switchTo(true)).toEqual([true, ''])
  expect(stateAfter(`Tovi.setInputWidgetErrorMessage('${ID}', '太长')`)).toEqual([true, '太长'])
  expect(switchTo(true)).toEqual([true, '太长'])
  expect(switchTo(false)).toEqual([false, ''])
})

test("the author's error message comes back when the error is switched on again", () => {
  openWork([widgetRecord({ id: ID, attributes: { errorMessage: '请填写姓名' } })])
  const messageAfter = (hasError: boolean) =>
    runProgram(`Tovi.setProperty('${ID}', 'hasErrorMessage', ${hasError})
      return Tovi.getInputWidgetErrorMessage('${ID}')`)
  expect(messageAfter(false)).toBe('')
  expect(messageAfter(true)).toBe('请填写姓名')
})

test('methods switch between template and picture, and refuse a picture that is missing', async () => {
  const log = watchLog()
  addWidgetInstance(
    ID,
    new InputWidget({ __widgetId: ID, __widgetType: 'INPUT_WIDGET', __width: 100, __height: 40 }),
  )
  const template = {
    backgroundMode: 'TEMPLATE',
    templateMode: 'OUTLINED_FLAT',
    backgroundColor: '#FF0000FF',
  }
  await runProgram(
    `return Tovi.callMethod('${ID}', 'setTemplateMode', 'OUTLINED_FLAT', '#FF0000FF')`,
  )
  expect(getWidgetAttributes(ID)).toMatchObject(template)
  await runProgram(`return Tovi.callMethod('${ID}', 'setBackgroundImage', '')`)
  expect(getWidgetAttributes(ID)).toMatchObject(template)
  expect(log).toMatchObject([{ type: 'error', message: '%{TOVI_player/imageNotExists}' }])

  const address = 'https://files.test/a.png'
  await runProgram(`return Tovi.callMethod('${ID}', 'setBackgroundImage', '${address}')`)
  expect(getWidgetAttributes(ID)).toMatchObject({
    backgroundMode: 'IMAGE',
    backgroundImage: address,
  })
})
