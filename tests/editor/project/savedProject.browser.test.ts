import { beforeEach, expect, test } from 'vitest'

import { inLoadingTurn } from '#editor/project/projectTurns.ts'
import { readProjectJson } from '#editor/project/readProjectJson.ts'
import { serializeCoEditDocument, serializeProject } from '#editor/project/savedProject.ts'
import { setUserInfo } from '#editor/store/actions/creators.ts'
import { createScreenRecord } from '#editor/store/createScreenRecord.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'
import { addImageFromFile } from '#editor/store/widgets/imageFiles.ts'
import { getWidgetById, replaceWidgetAttribute } from '#work/editorWidgetMap.ts'
import type { WidgetRecord } from '#work/records.ts'

import { block, savedBlocks } from '../../../samples/source/savedBlocks.ts'
import { seeds } from '../../dice.ts'
import { openProject } from './openProject.ts'
import { randomProject } from './randomProject.ts'

const widget = (id: string, attributes: object = {}, more: Partial<WidgetRecord> = {}) =>
  ({ id, type: id.replace(/_\d+$/, ''), attributes, ...more }) as WidgetRecord
const byId = (widgets: WidgetRecord[]) => Object.fromEntries(widgets.map((one) => [one.id, one]))

/** A project with one screen. */
function projectWith(widgets: WidgetRecord[], more: object = {}) {
  const widgetIds = widgets.map(({ id }) => id)
  const screen = { ...createScreenRecord('首页'), id: 'S', widgetIds, widgets: byId(widgets) }
  return { title: '钟', screens: { S: screen }, screenIds: ['S'], ...more }
}

beforeEach(() => void dispatchEditorAction(setUserInfo(null)))

test('a project is read and written again letter for letter', async () => {
  for (const seed of seeds(60)) {
    const text = JSON.stringify(randomProject(seed))
    openProject(JSON.parse(text))
    expect(JSON.stringify(await serializeProject()), `seed ${seed}`).toBe(text)
  }
})

test('what changes while pictures are being read is not half in the file', async () => {
  openProject(projectWith([widget('CANVAS_WIDGET_1', {}, { widgetIds: [] })]))
  const image = addImageFromFile(new File(['cat'], 'cat.png', { type: 'image/png' }))
  const saving = serializeProject()
  getWidgetById('CANVAS_WIDGET_1')!.widgetIds!.push('ACTOR_WIDGET_2')
  image.id = 'dog.png'
  const { screens, imageFileList } = await saving
  expect(screens.S!.widgets.CANVAS_WIDGET_1!.widgetIds).toEqual([])
  const source = 'data:image/png;base64,Y2F0'
  expect(imageFileList).toMatchObject([{ id: 'cat.png', cdnUrl: '', source }])
})

test('a project that is being loaded is written down once it is there', async () => {
  openProject(projectWith([], { title: '旧' }))
  const loading = inLoadingTurn(async () => {
    await Promise.resolve()
    openProject(projectWith([], { title: '新' }))
  })
  expect(await serializeProject()).toMatchObject({ title: '新' })
  await loading
})

test('storage widgets of the account are saved when blocks name them, without what others stored', async () => {
  const [used, unused] = ['CLOUD_STORAGE_WIDGET_1', 'CLOUD_STORAGE_WIDGET_2'] as const
  const fields = [{ id: '1', key: 'k', value: 'secret' }]
  openProject(
    projectWith([], {
      globalWidgetIds: [unused],
      globalWidgets: byId([widget(used, { fields }), widget(unused, { fields })]),
      tamber: { S: { workspaceJson: savedBlocks(block('widget_get', { WIDGET_ID: used })) } },
    }),
  )
  const valuesOf = ({ globalWidgets }: { globalWidgets: Record<string, WidgetRecord> }) =>
    Object.values(globalWidgets).map(({ id, attributes }) => [
      id,
      (attributes.fields as typeof fields)[0]!.value,
    ])
  expect(valuesOf(await serializeProject())).toEqual([[used, '']])
  expect(valuesOf(await serializeProject(true))).toEqual([[used, 'secret']])
  expect(valuesOf(await serializeCoEditDocument())).toEqual([[unused, '']])
  expect(getWidgetById(used)?.attributes).toEqual({ fields })
})

test('a project names the fonts that its widgets use and that have to be fetched', async () => {
  const richText = '<p class="ql-font-xingShuTi ql-font-unknown">'
  openProject(
    projectWith([
      widget('TEXT_WIDGET_1', { fontFamily: 'kaiShuTi' }),
      widget('INPUT_WIDGET_2', { fontFamily: 'sans-serif' }),
      widget('NEW_BUTTON_WIDGET_3', { fontFamily: 'kaiShuTi' }),
      widget('IMAGE_WIDGET_4', { fontFamily: 'shouShuTi' }),
      widget('EXTENSION_QUILL_RICH_TEXT_WIDGET_5', { content: richText }),
      widget('EXTENSION_QUILL_RICH_TEXT_WIDGET_6'),
    ]),
  )
  const { fontFileList } = await serializeProject()
  expect(fontFileList.map(({ id }) => id)).toEqual(['kaiShuTi', 'xingShuTi'])
})

test('an empty error message is left out, in old works and when somebody empties it', async () => {
  const [old, emptied] = ['INPUT_WIDGET_1', 'INPUT_WIDGET_2'] as const
  openProject(
    projectWith([widget(old, { errorMessage: '' }), widget(emptied, { errorMessage: '太短' })]),
  )
  expect(getWidgetById(old)?.attributes.errorMessage).toBeUndefined()
  replaceWidgetAttribute(emptied, 'errorMessage', '')
  const { screens } = await serializeProject()
  expect(screens.S!.widgets[emptied]!.attributes).toEqual({})
})

test('co-editors share the same project and the form of its data in the cloud', async () => {
  openProject(randomProject(7))
  dispatchEditorAction(setUserInfo({ id: 5, nickname: '小满' }))
  const data = [{ id: 1, key: 'k' }]
  dispatchEditorAction({ type: 'UPDATE_CLOUD_DICT_KEYS_DETAIL', payload: { id: 3, data } })
  const { fontFileList: _, sourceTag: __, sourceId: ___, ...common } = await serializeProject()
  const document = await serializeCoEditDocument()
  expect(JSON.stringify(document)).toBe(
    JSON.stringify({
      ...common,
      cloudDictKeysList: { 3: data },
      cloudTableColumnList: {},
      cloudTableDataList: {},
      cloudDictList: [],
      cloudTableList: [],
    }),
  )
  expect(document.authorId).toBe(5)
})

test('old projects get what they lack, and other files are refused', () => {
  const old = {
    screens: { S: { id: 'S', title: '首页', widgetIds: [] } },
    screenIds: ['S', 'gone'],
  }
  const text = JSON.stringify(old)
  const project = readProjectJson(old)
  expect(project).toMatchObject({
    version: 1,
    screenIds: ['S'],
    screens: { S: { title: '首页', invisibleWidgetIds: [], objectVariables: [], widgets: {} } },
    tamber: { S: { screenId: 'S', workspaceJson: { blocks: {} } } },
    globalWidgetIds: [],
    imageFileList: [],
  })
  expect(JSON.stringify(old)).toBe(text)
  for (const other of [null, [], {}, { screenList: [], widgetMap: {} }]) {
    expect(() => readProjectJson(other)).toThrow('a saved project has screens')
  }
})

test('damaged records of screens, widgets and blocks are completed, or left out where nobody could draw them', () => {
  const widgets = {
    TEXT_WIDGET_1: { title: { a: 1 }, widgetIds: null },
    UNSAFE_EXTENSION_COIN_2: { id: 'UNSAFE_EXTENSION_COIN_2', type: 'UNSAFE_EXTENSION_COIN' },
    unknown: {},
    gone: null,
  }
  const workspaceJson = { blocks: { B: { id: 'B', type: 'sleep' }, C: null }, comments: null }
  const { title, screens, tamber } = readProjectJson({
    title: 5,
    screens: { S: { title: null, widgetIds: null, widgets } },
    screenIds: ['S'],
    tamber: { S: { workspaceJson } },
  })
  expect([title, screens.S!.id, screens.S!.title]).toEqual(['', 'S', ''])
  const widgetIds = ['TEXT_WIDGET_1', 'UNSAFE_EXTENSION_COIN_2']
  expect(screens.S!.widgetIds).toEqual(widgetIds)
  expect(Object.keys(screens.S!.widgets)).toEqual(widgetIds)
  expect(screens.S!.widgets.TEXT_WIDGET_1).toEqual({
    id: 'TEXT_WIDGET_1',
    type: 'TEXT_WIDGET',
    title: '',
    widgetIds: [],
    position: { x: 0, y: 0 },
    size: { width: 120, height: 40 },
    attributes: {},
  })
  expect(tamber.S!.workspaceJson).toMatchObject({
    blocks: { B: { id: 'B', type: 'sleep', fields: {}, shadows: {} } },
    connections: {},
    comments: {},
  })
})
