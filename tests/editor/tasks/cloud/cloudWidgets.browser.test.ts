import { beforeEach, expect, test, vi } from 'vitest'

import { dispatchAndWait, dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import {
  createCloudStorageDict,
  deleteCloudStorageDict,
  getCloudStorageDictItems,
  listCloudStorageDicts,
  storeCloudStorageDictValues,
} from '#editor/tasks/backend/storageDictionaries.ts'
import { dialogQueue } from '#kit/dialogs/dialogQueue.tsx'
import { getCloudStorageWidgets, getWidgetById } from '#work/editorWidgetMap.ts'
import type { WidgetAttributes } from '#work/records.ts'

import { widgetRecord } from '../../../player/openWork.ts'
import { startServices } from '../../../services.ts'
import { listenAsCoEditor, offerWidgetType } from '../openBlankProject.ts'
import { open, projectWith } from '../smallProject.ts'

const services = await startServices()
const DICTS = '/velamin/webdb/admin/dict'
offerWidgetType('CLOUD_STORAGE_WIDGET', { isInvisibleWidget: true, isGlobalWidget: true })

type Item = { id: string; key: string; value: string; type: string }
const item = (key: string): Item => ({ id: `old ${key}`, key, value: '1', type: 'string' })
const storage = (name: string, cloudDbId: string, fields: Item[] = []) =>
  widgetRecord({
    id: `CLOUD_STORAGE_WIDGET_${name}`,
    title: name.replace(/!$/, ''),
    isGlobalWidget: true,
    attributes: { cloudDbId, fields },
  })
const database = (attributes: WidgetAttributes, title = '朋友') =>
  widgetRecord({ id: 'CLOUD_DB_WIDGET_1', title, isGlobalWidget: true, attributes })

const withGlobals = (...widgets: ReturnType<typeof widgetRecord>[]) =>
  projectWith([], {
    globalWidgetIds: widgets.map(({ id }) => id),
    globalWidgets: Object.fromEntries(widgets.map((widget) => [widget.id, widget])),
  })
const getState = () => editorStore.getState()
const signIn = (user: { id: number; nickname: string } | null) =>
  dispatchEditorAction({ type: 'SET_USER_INFO', payload: user })
const start = (type: 'ASYNC_INITIAL_CLOUD_DB_DATA' | 'ASYNC_INITIAL_CLOUD_DB_WIDGET') =>
  dispatchAndWait({ type, payload: undefined })
const getDialog = () => document.querySelector('.tovi-confirm-dialog')?.textContent
const getTitles = () => getCloudStorageWidgets().map(({ title }) => title)

vi.spyOn(console, 'error').mockReturnValue(undefined)
vi.spyOn(console, 'warn').mockReturnValue(undefined)
beforeEach(async () => {
  signIn({ id: 5, nickname: '小满' })
  await open()
  await start('ASYNC_INITIAL_CLOUD_DB_DATA')
  for (const { id } of (await listCloudStorageDicts())!) await deleteCloudStorageDict(id)
  dialogQueue.destroyCurrentBox()
})

test("a dictionary's widget has all its items, and is made when there is none", async () => {
  const id = await createCloudStorageDict('背包')
  const addItems = Array.from({ length: 1201 }, (_, index) => item(`${index}`))
  await storeCloudStorageDictValues(id, { addItems, editItems: [], deleteItems: [] })
  await open()
  await expect.poll(getTitles).toEqual(['背包'])
  const [widget] = getCloudStorageWidgets()
  const fields = widget!.attributes.fields as Item[]
  expect(fields.map(({ key }) => key)).toEqual(addItems.map(({ key }) => key))
  expect(getState().project.globalWidgetIds).toEqual([widget!.id])
  const pages = (await services.requests())
    .filter(({ path }) => path === `${DICTS}/${id}`)
    .map(({ query }) => query)
  expect(pages).toEqual([1, 2, 3].map((page) => `offset=${page}&limit=500`))
})

test('widgets without a dictionary get one, with a name of its own', async () => {
  await createCloudStorageDict('背包')
  const told = listenAsCoEditor()
  await open({ json: withGlobals(storage('背包', '1', [item('剑')]), storage('箱', '2')) })
  await expect.poll(getDialog).toContain('云微数据库名称重复')
  expect(getTitles()).toEqual(['背包1', '箱', '背包'])
  const { cloudDbId, fields } = getWidgetById('CLOUD_STORAGE_WIDGET_背包')!.attributes
  const { items } = await getCloudStorageDictItems(cloudDbId as string, 1, 500)
  expect(fields).toEqual(items)
  expect(items).toMatchObject([{ key: '剑' }])
  const change = ['replaceWidgetAttributeOp', 'CLOUD_STORAGE_WIDGET_背包', 'cloudDbId', cloudDbId]
  expect(told.map((operation) => operation.slice(0, 4))).toContainEqual(change)
})

test('where there are too many, the work goes without its own', async () => {
  await createCloudStorageDict('背包')
  const widgets = Array.from({ length: 10 }, (_, index) => storage(`${index}`, 'none'))
  await open({ json: withGlobals(...widgets) })
  await expect.poll(getDialog).toContain('作品中有10个云微数据库，你已有1个，最多可以有10个')
  expect(getTitles()).toEqual(['背包'])
  expect(getState().project.globalWidgetIds).toHaveLength(1)
})

test("others leave the author's widgets as they are", async () => {
  const json = withGlobals(storage('背包', '1'), database({ cloudDbId: 99 }))
  await open({ json, isAuthor: false })
  await start('ASYNC_INITIAL_CLOUD_DB_DATA')
  await start('ASYNC_INITIAL_CLOUD_DB_WIDGET')
  expect(await listCloudStorageDicts()).toEqual([])
  expect(getState().project.globalWidgetIds).toHaveLength(2)
})

test('no dictionary is made for widgets whose project has gone', async () => {
  const json = withGlobals(storage('背包', '1'), storage('箱', '2'))
  await dispatchAndWait({ type: 'COLL_SET_DOC', payload: { json } })
  await services.fail(`POST ${DICTS}`, { delayMs: 300 })
  const countRequests = async () =>
    (await services.requests()).filter(({ method, path }) => method === 'POST' && path === DICTS)
      .length
  const countBefore = await countRequests()
  const making = start('ASYNC_INITIAL_CLOUD_DB_DATA')
  await expect.poll(countRequests).toBe(countBefore + 1)
  await open()
  await making
  expect(await countRequests()).toBe(countBefore + 1)
})

test('who is signed out may sign in for the storage widgets of a work', async () => {
  const body = { code: 40400100 }
  await services.fail(`GET ${DICTS}`, { status: 401, body })
  await open({ json: withGlobals(storage('背包', '1')) })
  await expect
    .poll(() => getState().common.confirmDialogInfo.content)
    .toBe('该作品包含云微数据库初始值，登录后即可正常使用，是否立刻登录？')
  expect(getTitles()).toEqual(['背包'])
})

test('edited fields go to the dictionary and come back with the ids that it gives', async () => {
  await createCloudStorageDict('背包')
  await open()
  await expect.poll(getTitles).toEqual(['背包'])
  const widgetId = getCloudStorageWidgets()[0]!.id
  const getFields = () => getWidgetById(widgetId)!.attributes.fields as Item[]
  const change = (fields: Item[], setBlockValue?: () => void) =>
    dispatchAndWait({
      type: 'ASYNC_UPDATE_CLOUD_DATABASE_FIELDS',
      payload: { widgetId, fields, setBlockValue },
    })
  const setBlockValue = vi.fn<() => void>()
  await change([item('剑')], setBlockValue)
  expect(setBlockValue).toHaveBeenCalledExactlyOnceWith('剑')
  const [sword] = getFields()
  await change([{ ...sword!, key: '弓' }, item('盾')])
  const cloudDbId = getWidgetById(widgetId)!.attributes.cloudDbId as string
  const { items } = await getCloudStorageDictItems(cloudDbId, 1, 500)
  expect(items.map(({ key }) => key)).toEqual(['弓', '盾'])
  expect(items[0]!.id).toBe(sword!.id)
  expect(getFields()).toEqual(items)
  await change([getFields()[1]!])
  expect((await getCloudStorageDictItems(cloudDbId, 1, 500)).items).toEqual(getFields())

  // Somebody else has changed one.
  const editItems = [{ ...getFields()[0]!, value: '9' }]
  await storeCloudStorageDictValues(cloudDbId, { addItems: [], deleteItems: [], editItems })
  await dispatchAndWait({ type: 'ASYNC_FETCH_CLOUD_DATABASE_FIELDS', payload: { widgetId } })
  expect(getFields()).toEqual(editItems)
})

test('fields that are stored again unchanged still reach the preview, which may lack them', async () => {
  const countCopies = async () =>
    (await services.requests()).filter(({ path }) => path.startsWith(`${DICTS}/migrate`)).length
  const count = await countCopies()
  await open({ json: withGlobals(storage('背包', '1', [item('剑')])) })
  await expect.poll(countCopies).toBe(count + 1)
  const { id: widgetId, attributes } = getCloudStorageWidgets()[0]!
  const payload = { widgetId, fields: attributes.fields as Item[] }
  await dispatchAndWait({ type: 'ASYNC_UPDATE_CLOUD_DATABASE_FIELDS', payload })
  await expect.poll(countCopies).toBe(count + 2)
})

const columns = [
  { id: '71', name: '姓名', type: 'text' },
  { id: '72', name: '年龄', type: 'number' },
  { id: '73', name: '会员', type: 'boolean' },
]

test.each([
  ['has another key', database({ cloudDbId: 7, primaryKey: '年龄', columns })],
  ['has other columns', database({ cloudDbId: 7, primaryKey: '姓名', columns: [] })],
  ['has another name', database({ cloudDbId: 7, primaryKey: '姓名', columns }, '旧')],
])('a database widget follows its database, which %s', async (_, widget) => {
  await open({ json: withGlobals(widget) })
  await expect
    .poll(() => getState().common.commonToastInfo.message)
    .toBe('数据库信息与云端信息不符合，已经为你更改')
  expect(getWidgetById(widget.id)).toMatchObject({
    title: '朋友',
    attributes: { primaryKey: '姓名', columns },
  })
  dispatchEditorAction({ type: 'HIDE_COMMON_TOAST_INFO', payload: undefined })
})

test('a database widget goes with its database, and without a user', async () => {
  const json = withGlobals(database({ cloudDbId: 99 }))
  await open({ json })
  await expect.poll(() => getState().common.confirmDialogInfo.title).toBe('提示')
  expect(getState().project.globalWidgetIds).toEqual([])

  signIn(null)
  await open({ json })
  await expect.poll(() => getState().common.signInDialogInfo.visible).toBe(true)
  expect(getWidgetById('CLOUD_DB_WIDGET_1')).toBeUndefined()
})

test('a database that takes its time gets no widget in the next project', async () => {
  offerWidgetType('CLOUD_DB_WIDGET', {
    isInvisibleWidget: true,
    isGlobalWidget: true,
    attributes: { cloudDbId: '_EMPTY_CLOUD_DB_ID_' },
  })
  const body = { code: 200, data: { id: 7, name: '朋友' } }
  await services.fail('POST /velamin/clouddb', { status: 200, body })
  const inserting = dispatchAndWait({
    type: 'ASYNC_INSERT_PROJECT_WIDGET',
    payload: { widgetType: 'CLOUD_DB_WIDGET' },
  })
  await open()
  expect(await inserting).toBeUndefined()
  expect(getState().project.globalWidgetIds).toEqual([])
})
