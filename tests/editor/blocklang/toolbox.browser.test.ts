import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'

import { toolboxManager } from '#editor/blocklang/toolbox/toolboxManager.ts'
import { getCurrentProcedureManager } from '#editor/blocklang/workspaces/shownScreen.ts'
import { workspaceManager } from '#editor/blocklang/workspaces/workspaceManager.ts'
import { startBlockEditor } from '#editor/startBlockEditor.ts'
import { createComponentRecord } from '#work/componentRecords.ts'
import { registerComponents, WidgetCategory } from '#work/componentRegistry.ts'
import { editorWidgetMap } from '#work/editorWidgetMap.ts'

import { block, savedBlocks } from '../../../samples/source/savedBlocks.ts'
import { widgetRecord } from '../../player/openWork.ts'

document.body.style.height = '600px'
const workspace = startBlockEditor(document.body)

const addWidget = (id: string, title: string, parentId?: string) => {
  editorWidgetMap.set(id, widgetRecord({ id, title, ...(parentId && { parentId }) }))
  return id
}
const rowsBelow = (header: string) => {
  const rows = document.querySelectorAll<HTMLElement>(`#${header} + * .tamberTreeLabel`)
  return Array.from(rows, ({ textContent }) => textContent)
}

test('below the basic categories stand the screen and its widgets, the newest on top', async () => {
  const button = addWidget('NEW_BUTTON_WIDGET_1', '开始')
  const input = addWidget('INPUT_WIDGET_1', '')
  const list = addWidget('NEW_LIST_VIEWER_WIDGET_1', '列表')
  const inside = addWidget('IMAGE_WIDGET_1', '图片', list)
  const dialog = addWidget('DIALOG_WIDGET_1', '弹窗')
  const screen = { id: 'SCREEN_1', title: '首页', widgetIds: [button, input, 'GONE', inside] }
  toolboxManager.update({ ...screen, invisibleWidgetIds: [] })
  expect(rowsBelow('toolbox-widget')).toEqual(['未命名', '开始', '首页'])
  expect(document.getElementById('toolbox-invisible-widget')!.offsetHeight).toBe(0)

  toolboxManager.update({ ...screen, widgetIds: [input, button], invisibleWidgetIds: [dialog] })
  expect(rowsBelow('toolbox-widget')).toEqual(['开始', '未命名', '首页'])
  expect(rowsBelow('toolbox-invisible-widget')).toEqual(['弹窗'])
  await userEvent.click(document.getElementById('toolbox-widget')!)
  expect(document.getElementById(button)!.offsetHeight).toBeGreaterThan(0)
})

test('a widget whose type nobody knows costs only its own row', () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  const lost = addWidget('LOST_WIDGET_1', '旧控件')
  const button = addWidget('NEW_BUTTON_WIDGET_2', '确定')
  toolboxManager.updateGlobalWidget([lost, button])
  expect(rowsBelow('toolbox-global-widget')).toEqual(['确定'])
  expect(error).toHaveBeenCalledWith('Type [LOST_WIDGET] has no toolbox config. ')
})

test("the address of a stranger's picture is nothing but an address", () => {
  const type = 'EXTENSION_BALL_WIDGET'
  const icon = 'https://example.com/"onerror="alert(1)'
  const record = createComponentRecord({
    type,
    icon,
    title: '球',
    properties: [],
    methods: [],
    events: [],
  })
  registerComponents(WidgetCategory.EXTENSION, [record])
  toolboxManager.updateGlobalWidget([addWidget(`${type}_1`, '球')])
  const image = document.querySelector(`#${type}_1 img`)!
  expect(image.getAttribute('src')).toBe(icon)
  expect(image.getAttribute('onerror')).toBeNull()
})

test('a flyout that stays open offers functions under their new names', async () => {
  const definition = block('procedures_2_defnoreturn', { NAME: '画', STACK: [] })
  workspaceManager.addWorkspaceData({ screenId: 'S', workspaceJson: savedBlocks(definition) })
  workspaceManager.selectWorkspaceByScreenId('S')
  const toolbox = toolboxManager.getToolbox()!
  toolbox.get_flyout().set_auto_close(false)
  toolboxManager.setSelectedItem(toolbox.find_node_by_name('toolbox-function'))
  const offered = () =>
    toolbox
      .get_flyout()
      .get_workspace()
      .get_top_blocks()
      .map((each) => each.get_field_value('NAME'))
  expect(offered()).toContain('画')
  const functions = getCurrentProcedureManager()
  functions.rename_procedure('画', '画圆')
  functions.update_procedure_name(workspace, '画', '画圆')
  await expect.poll(offered).toContain('画圆')
})
