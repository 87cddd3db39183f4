import { expect, test } from 'vitest'

import { storeContext } from '#editor/blocklang/registry/storeContext.ts'
import {
  addBroadcast,
  addPrimitiveVariable,
  addProjectScreen,
  setProjectCurrentScreenIndex,
} from '#editor/store/actions/creators.ts'
import { createScreenRecord } from '#editor/store/createScreenRecord.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'
import { editorWidgetMap } from '#work/editorWidgetMap.ts'

import { widgetRecord } from '../../player/openWork.ts'

test('drop-downs offer what the screen on show has, then what all screens share', () => {
  expect(storeContext.getPrimitiveVariableList()).toEqual([])
  const button = widgetRecord({ id: 'NEW_BUTTON_WIDGET_1', title: '按钮' })
  editorWidgetMap.set(button.id, button)
  const home = { ...createScreenRecord('首页'), widgetIds: [button.id] }
  dispatchEditorAction(addProjectScreen(createScreenRecord('别处')))
  dispatchEditorAction(addProjectScreen(home))
  dispatchEditorAction(addPrimitiveVariable('GLOBAL', 'v1', '总分', 0))
  dispatchEditorAction(addPrimitiveVariable('SCREEN', 'v2', '次数', 0, home.id))
  // As when two people add the same broadcast at one moment.
  for (let count = 0; count < 2; count++) dispatchEditorAction(addBroadcast('开始', home.id, 1))
  dispatchEditorAction(setProjectCurrentScreenIndex(1))

  expect(storeContext.getPrimitiveVariableList()).toEqual([
    ['次数', 'v2'],
    ['总分', 'v1'],
  ])
  expect(storeContext.getBroadcastList()).toEqual([
    ['Hi', 'Hi'],
    ['开始', '开始'],
  ])
  expect(storeContext.getWidgetListByType(button.type)).toEqual([['按钮', button.id]])
  expect(storeContext.getWidgetListByType('IMAGE_WIDGET')).toEqual([])
  expect(storeContext.getScreenList().map(({ text }) => text)).toEqual(['别处', '首页'])
})
