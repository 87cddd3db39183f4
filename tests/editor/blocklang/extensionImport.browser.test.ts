import { beforeEach, expect, test, vi } from 'vitest'

import { httpClient } from '#base/httpClient.ts'
import { settings } from '#base/settings.ts'
import { Tamber } from '#blocks/tamber.ts'
import { getBlockTemplate } from '#editor/blocklang/blockConfigs.ts'
import {
  importExtensionWidgetCode,
  importExtensionWidgetFromUrl,
  loadProjectExtensionWidgets,
} from '#editor/blocklang/extensionImport.ts'
import { parseElements } from '#editor/blocklang/toolbox/toolboxManager.ts'
import { workspaceManager } from '#editor/blocklang/workspaces/workspaceManager.ts'
import { registerBlockLanguage } from '#editor/registerBlockLanguage.ts'
import { closeConfirmDialog, setProjectModified } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { getAllComponents, getComponent } from '#work/componentRegistry.ts'
import { getUnsafeExtensionWidgetList, getWidgetTypeEntry } from '#work/widgetTypeRegistry.ts'

import { block, savedBlocks } from '../../../samples/source/savedBlocks.ts'

registerBlockLanguage()
const workspace = Tamber.inject(document.body)

const source = (title: string) => `
  exports.types = { type: 'dice', title: '${title}', isInvisibleWidget: true,
    properties: [{ key: 'dots', label: '点数', valueType: 'number', defaultValue: 1, readonly: true }],
    methods: [{ key: 'roll', label: '掷' }],
    events: [{ key: 'onRoll', label: '掷好', blockOptions: { line: '事件' } }] }
  exports.widget = class extends InvisibleWidget {}`
const DICE = 'UNSAFE_EXTENSION_DICE'
const dialog = () => editorStore.getState().common.confirmDialogInfo

beforeEach(() => loadProjectExtensionWidgets([], []))

test('an imported widget offers its blocks', async () => {
  expect(await importExtensionWidgetCode(source('骰子'), false)).toMatchObject({ type: DICE })
  const pieces = getBlockTemplate(DICE, 'w', false).map(
    (xml) => /label|sep|widget_\w+/.exec(xml)![0],
  )
  expect(pieces).toEqual(['label', 'sep', 'widget_method', 'sep', 'widget_get'])
  expect(getUnsafeExtensionWidgetList()).toEqual([{ type: DICE, code: source('骰子') }])
})

test('what has no type is a text', async () => {
  const untyped = `exports.types = { type: 'dice', title: '骰子', isInvisibleWidget: true,
    properties: [{ key: 'name', label: '名字' }],
    methods: [{ key: 'call', label: '叫', params: [{ key: 'name', label: '' }] }],
    events: [{ key: 'onCall', label: '叫到', params: [{ key: 'name', label: '名字' }] }] }
    exports.widget = class extends InvisibleWidget {}`
  await importExtensionWidgetCode(untyped, false)
  const blocks = parseElements(getBlockTemplate(DICE, 'w', false)).filter(
    ({ localName }) => localName === 'block',
  )
  const said = blocks.map((xml) => Tamber.xml.dom_to_block(xml, workspace).to_string())
  expect(said).toEqual(['当 ? 叫到时 名字 ...', '调用 ? 叫', '设置 ? 的 名字 为', '? 的 名字'])
})

test('a widget that the work has already is replaced only when the user says so', async () => {
  await importExtensionWidgetCode(source('骰子'), false)
  const refused = importExtensionWidgetCode(source('大骰子'), false)
  await expect.poll(() => dialog().visible).toBe(true)
  expect(dialog().title).toBe('自定义控件 大骰子（DICE） 已存在，是否进行覆盖？')
  dialog().onCancel!()
  await expect(refused).rejects.toThrow('User cancel import widget')
  expect(getUnsafeExtensionWidgetList()[0]!.code).toBe(source('骰子'))

  dispatchEditorAction(closeConfirmDialog())
  dispatchEditorAction(setProjectModified(false))
  const old = getComponent(DICE)
  const accepted = importExtensionWidgetCode(source('大骰子'), false)
  await expect.poll(() => dialog().visible).toBe(true)
  dialog().onConfirm!()
  expect((await accepted).title).toBe('大骰子')
  expect(getComponent(DICE)).not.toBe(old)
  expect(getUnsafeExtensionWidgetList()).toEqual([{ type: DICE, code: source('大骰子') }])
  expect(editorStore.getState().common.isProjectModified).toBe(true)
})

test('blocks on the open screen follow the version that takes the place of theirs', async () => {
  await importExtensionWidgetCode(source('骰子'), false)
  const mutation = `<mutation widget_type="${DICE}" method="roll"></mutation>`
  const workspaceJson = savedBlocks(block('widget_method', {}, { id: 'ROLL', mutation }))
  workspaceManager.replaceWorkspaces({
    S: { screenId: 'S', workspaceJson, workspaceOffset: { x: 0, y: 0 } },
  })
  workspaceManager.selectWorkspaceByScreenId('S')
  const read = () => workspace.get_block_by_id('ROLL')!.to_string()
  expect(read()).toBe('调用 ? 掷')

  dispatchEditorAction(closeConfirmDialog())
  const imported = importExtensionWidgetCode(source('骰子').replace('掷', '摇'), false)
  await expect.poll(() => dialog().visible).toBe(true)
  dialog().onConfirm!()
  await imported
  expect(read()).toBe('调用 ? 摇')
})

test('values stay in their place when an author makes other ones of them', async () => {
  const isPlaced = () => workspace.get_top_blocks().length === 1
  const load = async (version: string) => {
    await loadProjectExtensionWidgets([], [{ type: DICE, code: version }])
    workspaceManager.selectWorkspaceByScreenId('S')
  }
  const dots = block(
    'widget_get',
    {},
    { mutation: `<mutation widget_type="${DICE}" property="dots"/>` },
  )
  const workspaceJson = savedBlocks(block('sleep', { SECONDS: dots }))
  const workspaceOffset = { x: 0, y: 0 }
  workspaceManager.replaceWorkspaces({ S: { screenId: 'S', workspaceJson, workspaceOffset } })
  await load(source('骰子'))
  expect(isPlaced()).toBe(true)
  await load(source('骰子').replace("valueType: 'number'", "valueType: 'string'"))
  expect(isPlaced()).toBe(true)
})

test('a work brings its widgets, and takes those of the work before away', async () => {
  await importExtensionWidgetCode(source('骰子'), false)
  const before = getAllComponents().length
  const get = vi
    .spyOn(httpClient, 'get')
    .mockResolvedValue({ data: new Blob([source('骰子')]) } as never)
  const cdnUrl = `${settings.WIDGET_CATALOGUE_BASE}dice.js`
  await loadProjectExtensionWidgets([{ id: 3, cdnUrl }, { cdnUrl }], [])
  expect(get).toHaveBeenCalledTimes(1)
  expect(getWidgetTypeEntry('EXTENSION_DICE')).toMatchObject({ id: 3, cdnUrl })
  expect(getComponent(DICE)).toBeUndefined()
  expect(getAllComponents()).toHaveLength(before)

  get.mockClear()
  const outside = `${settings.WIDGET_CATALOGUE_BASE}%2e%2e/dice.js`
  await expect(importExtensionWidgetFromUrl(outside, 1)).rejects.toThrow('catalogue')
  expect(get).not.toHaveBeenCalled()
})

test("a work whose widgets can't be fetched leaves the open one its own", async () => {
  await importExtensionWidgetCode(source('骰子'), false)
  vi.spyOn(httpClient, 'get').mockRejectedValue(new Error('Network Error'))
  const cdnUrl = `${settings.WIDGET_CATALOGUE_BASE}clock.js`
  const others = [{ type: DICE, code: source('大骰子') }]
  await expect(loadProjectExtensionWidgets([{ id: 3, cdnUrl }], others)).rejects.toThrow('Network')
  expect(getUnsafeExtensionWidgetList()).toEqual([{ type: DICE, code: source('骰子') }])
  expect(getComponent(DICE)).toBeDefined()
})
