/*
 * Drives a real block editor in the page and checks how widgets, blocks, the toolbox and the cloud
 * services stay in step. The services and the editor start once for all tests, and each test then
 * gets a fresh project with the screens A and B. Actions go through the store; act and
 * dispatchEditorAction don't wait, so later effects are polled for, while dispatchAndWait gives a
 * promise that also carries a failure to the caller.
 */
import { beforeEach, expect, test, vi } from 'vitest'

import { takeExtensionWidgetCode } from '#editor/blocklang/extensionImport.ts'
import { toolboxManager } from '#editor/blocklang/toolbox/toolboxManager.ts'
import { workspaceManager } from '#editor/blocklang/workspaces/workspaceManager.ts'
import { startBlockEditor } from '#editor/startBlockEditor.ts'
import { addProjectWidget } from '#editor/store/actions/creators.ts'
import { dispatchAndWait, dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { createWidgetRecord } from '#editor/tasks/widgets/createWidgetRecord.ts'
import { storeWidgetRecord } from '#editor/tasks/widgets/storeWidgetRecord.ts'
import { getWidgetById, setWidgetById } from '#work/editorWidgetMap.ts'

import { block, savedBlocks } from '../../../samples/source/savedBlocks.ts'
import { show } from '../../../samples/source/widgetBlocks.ts'
import { widgetRecord } from '../../player/openWork.ts'
import { startServices } from '../../services.ts'
import { act, getProject, openBlankProject } from './openBlankProject.ts'

document.body.style.height = '600px'
const services = await startServices()
startBlockEditor(document.body)
beforeEach(() => void openBlankProject('A', 'B'))

const readToast = () => editorStore.getState().common.commonToastInfo.message

test('blocks follow the text of their button, or its name while it has one, and ask for another when it is gone', async () => {
  const screenId = getProject().screens.first()!.id
  const widgetId = 'NEW_BUTTON_WIDGET_1'
  const button = createWidgetRecord('NEW_BUTTON_WIDGET', { x: 0, y: 0 })!
  // The id is replaced by a known one, because the saved blocks refer to the widget by it.
  storeWidgetRecord({ ...button, id: widgetId }, screenId)
  workspaceManager.setWorkspaceDataByScreenId(screenId, {
    workspaceJson: savedBlocks(show(widgetId)),
  })
  workspaceManager.selectWorkspaceByScreenId(screenId, false)
  const readName = () => workspaceManager.getField('block1', 'WIDGET_ID')!.get_text()
  // Two changes in a row: the block may lag behind the store, but has to end with the later text.
  for (const value of ['开', '开始']) {
    act('ASYNC_UPDATE_PROJECT_WIDGET_COMMON_ATTRIBUTE', { widgetId, key: 'text', value })
  }
  await expect.poll(readName).toBe('开始')
  // An empty title takes the name away again, so the field falls back from '出发' to the button's
  // text '开始'.
  for (const title of ['出发', '']) {
    act('ASYNC_UPDATE_PROJECT_WIDGET_TITLE', { widgetId, title, isEmitOT: false })
    expect(readName()).toBe(title || '开始')
  }
  act('ASYNC_DELETE_PROJECT_WIDGET', { widgetId, screenId })
  expect(readName()).toBe('?')
})

test('the toolbox offers the blocks of a widget also when that came before its type', async () => {
  const { id: screenId } = getProject().screens.first()!
  const type = 'UNSAFE_EXTENSION_DICE'
  // Swallows a single error, so that a second one would still show up in the console.
  vi.spyOn(console, 'error').mockReturnValueOnce()
  // The widget is put on the screen before its type is registered, the reverse of the usual order.
  // The toolbox has to catch up once the code below brings the type.
  setWidgetById(`${type}_1`, widgetRecord({ id: `${type}_1`, type }))
  dispatchEditorAction(addProjectWidget(screenId, `${type}_1`))
  // The code calls its type DICE, while widgets and the toolbox use the longer form
  // UNSAFE_EXTENSION_DICE.
  await takeExtensionWidgetCode(`
    exports.types = { type: 'DICE', title: '骰子', isInvisibleWidget: false }
    exports.widget = class extends VisibleWidget {}`)
  expect(toolboxManager.getToolbox()!.find_node_by_name(`${type}_1`)).toBeDefined()
})

test('an open flyout offers the blocks of what one selects, and closes with the screen', async () => {
  const [screen] = getProject().screens.toArray()
  toolboxManager.update(screen)
  toolboxManager.setSelectedItem(toolboxManager.getToolbox()!.find_node_by_name('toolbox-control'))
  const isOpen = () => editorStore.getState().block.flyoutVisible
  await expect.poll(isOpen).toBe(true)
  // With no widget selected the flyout turns to the screen itself, so the category's name becomes
  // the screen's id.
  act('ASYNC_SELECT_PROJECT_WIDGET', { widgetId: undefined })
  await expect.poll(() => toolboxManager.getSelectWidgetCategoryName()).toBe(screen!.id)
  act('ASYNC_SET_PROJECT_CURRENT_SCREEN_INDEX', { index: 1 })
  await expect.poll(isOpen).toBe(false)
})

test('a block is shown where it is, on another screen too', async () => {
  const [a, b] = getProject()
    .screens.toArray()
    .map(({ id }) => id)
  const blocks = savedBlocks(block('loop_forever', {}, { id: 'loop' }))
  workspaceManager.setWorkspaceDataByScreenId(b!, { workspaceJson: blocks })
  const action = { type: 'ASYNC_LOCATE_BLOCK_POSITION' } as const
  // The block is on B while A is current, so the action has to switch to index 1 before the block
  // can be shown.
  await dispatchAndWait({ ...action, payload: { screenId: b!, blockId: 'loop' } })
  expect(getProject().currentScreenIndex).toBe(1)
  expect(document.querySelectorAll('path[filter] > animate')).toHaveLength(1)
  workspaceManager.stopWarningAnimation()
  expect(document.querySelector('animate')).toBe(null)

  // A has no such block. The screen is switched to index 0 all the same, and a toast says that the
  // block is gone.
  await dispatchAndWait({ ...action, payload: { screenId: a!, blockId: 'loop' } })
  expect([getProject().currentScreenIndex, readToast()]).toEqual([0, '对应积木已被删除'])
})

test('what the cloud refuses changes nothing here, and what co-editors did is not asked again', async () => {
  const widgetId = 'CLOUD_STORAGE_WIDGET_1'
  const size = { width: 0, height: 0 }
  setWidgetById(widgetId, {
    id: widgetId,
    type: 'CLOUD_STORAGE_WIDGET',
    title: '成绩',
    position: { x: 0, y: 0 },
    size,
    visible: true,
    isGlobalWidget: true,
    attributes: { cloudDbId: '7' },
  })
  act('ADD_PROJECT_GLOBAL_WIDGET', { widgetId })
  // With isEmitOT true the change counts as made here and goes to the cloud first. With false it
  // stands for a co-editor's change, which is only applied.
  const rename = (title: string, isEmitOT = true) =>
    dispatchAndWait({
      type: 'ASYNC_UPDATE_PROJECT_WIDGET_TITLE',
      payload: { widgetId, title, isEmitOT },
    })
  const remove = (isEmitOT = true) =>
    dispatchAndWait({ type: 'ASYNC_DELETE_PROJECT_WIDGET', payload: { widgetId, isEmitOT } })
  // The HTTP status is 200, so the refusal can be told only from the code in the body.
  const refusal = { status: 200, body: { code: 500, msg: '不行', data: null } }
  const dictionary = '/velamin/webdb/admin/dict/7'
  // Each refusal is used up by one request: the next rename goes through without any clearing.
  await services.fail(`PUT ${dictionary}`, refusal)
  await services.fail(`DELETE ${dictionary}`, refusal)
  await expect(rename('分数')).rejects.toThrow('不行')
  await expect(remove()).rejects.toThrow('不行')
  expect(getWidgetById(widgetId)?.title).toBe('成绩')

  await rename('分数')
  // Counted after the rename that the cloud accepted, so the equal count at the end proves that
  // neither the second rename nor the removal sent anything.
  const count = (await services.requests()).length
  await rename('最高分', false)
  expect(getWidgetById(widgetId)?.title).toBe('最高分')
  await remove(false)
  expect(getProject().globalWidgetIds).toEqual([])
  expect(await services.requests()).toHaveLength(count)
})

test("a catalogue widget that can't be fetched is told to the user, and to who waits for it", async () => {
  const cdnUrl = 'http://elsewhere/1.js'
  const widget = {
    id: 1,
    type: 'CHART',
    widgetName: '',
    icon: '',
    cdnUrl,
    isInvisibleWidget: false,
  }
  act('REPLACE_MY_EXTENSION_WIDGETS', { widgets: [widget] })
  const payload = { widgetType: 'EXTENSION_CHART' }
  const registering = dispatchAndWait({ type: 'ASYNC_REGISTER_EXTENSION_WIDGET', payload })
  // The promise rejects with an error that names the address, while the toast has a general text
  // for the user.
  await expect(registering).rejects.toThrow(cdnUrl)
  expect(readToast()).toBe('控件添加失败，请稍后再试')
})
