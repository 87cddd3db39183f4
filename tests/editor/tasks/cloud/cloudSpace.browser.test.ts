/*
 * Follows the cloud data of a work through opening, checking, saving, co-editing and importing,
 * with the whole editor running against a test service in a browser. A small project binds a
 * dictionary, a table and a list viewer to given ids, and most tests then read these three
 * bindings back. A binding of 0 or an empty text means that the widget is free. Editor store,
 * widget map and service are shared by all tests, so many open a work first to replace what the
 * test before left. Lost and delayed answers are arranged just before the action they are meant
 * for.
 */
import { beforeEach, expect, test, vi } from 'vitest'

import { oTHelper } from '#editor/coedit/oTHelper.ts'
import { serializeCoEditDocument } from '#editor/project/savedProject.ts'
import { startEditor } from '#editor/startEditor.ts'
import type { CreateProjectOptions } from '#editor/store/actions/taskActions.ts'
import { dispatchAndWait, dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { selectCloudTableColumnList } from '#editor/store/selectors.ts'
import { dialogQueue } from '#kit/dialogs/dialogQueue.tsx'
import { getCloudDictList, getCloudTableList } from '#services/cloudSpaceClient.ts'
import { getWidgetById, loadedWidgetMap } from '#work/editorWidgetMap.ts'

import { widgetRecord } from '../../../player/openWork.ts'
import { startServices } from '../../../services.ts'
import { open, projectWith } from '../smallProject.ts'

const services = await startServices()
// One start serves all tests; without it the `ASYNC_` actions dispatched below would find no
// handlers.
startEditor()

const DICTIONARY = 'CLOUD_SPACE_DICT_WIDGET_1'
const TABLE = 'CLOUD_SPACE_TABLE_WIDGET_1'
const VIEWER = 'NEW_LIST_VIEWER_WIDGET_1'
const DICTS = '/velamin/webdb/admin/dict'

const cloudProject = (cloudDictId: number, cloudTableId: number, dataSource: unknown = '') =>
  projectWith([
    widgetRecord({ id: VIEWER, title: '留言', attributes: { dataSource } }),
    widgetRecord({ id: TABLE, title: '表', attributes: { cloudTableId } }),
    widgetRecord({ id: DICTIONARY, title: '字典', attributes: { cloudDictId } }),
  ])
/**
 * The order is dictionary, table, viewer, the same as the parameters of `cloudProject`, so
 * `cloudProject(5, 99, 98)` starts out as `[5, 99, 98]`.
 */
const getBindings = () => [
  getWidgetById(DICTIONARY)?.attributes.cloudDictId,
  getWidgetById(TABLE)?.attributes.cloudTableId,
  getWidgetById(VIEWER)?.attributes.dataSource,
]
const getState = () => editorStore.getState()
const signIn = (user: { id: number; nickname: string } | null) =>
  dispatchEditorAction({ type: 'SET_USER_INFO', payload: user })
const check = () =>
  dispatchAndWait({ type: 'ASYNC_CHECK_WIDGET_DATA_SOURCES_VALID', payload: true })
const save = () => dispatchAndWait({ type: 'ASYNC_SAVE_PROJECT', payload: {} })
/**
 * The options come last, so a test can override the project id or the origin of the work.
 */
const openWork = (options: CreateProjectOptions) =>
  open({ projectId: '7', jsonFrom: 'MY_WORK', ...options })

/** What the dialog on show says; it is answered then, and the next one comes. */
async function readDialog(): Promise<string | null> {
  await expect.poll(() => document.querySelector('.tovi-confirm-dialog button')).not.toBeNull()
  const text = document.querySelector('.tovi-confirm-dialog [role=dialog]')!.textContent
  dialogQueue.openDialog()
  return text
}

vi.spyOn(console, 'error').mockReturnValue(undefined)
vi.spyOn(console, 'log').mockReturnValue(undefined)
// Runs before each test, so one that signs the user out does not affect the next.
beforeEach(() => void signIn({ id: 5, nickname: '小满' }))

test('widgets whose data are gone are freed, and their user hears of it', async () => {
  await openWork({ json: cloudProject(5, 99, 98) })
  // Dictionary 5 exists and stays. Table 99 and source 98 do not, so these two widgets are freed,
  // each with its own empty value.
  await expect.poll(getBindings).toEqual([5, 0, ''])
  const { title, content, onConfirm } = getState().common.confirmDialogInfo
  expect(title).toBe('以下控件绑定的云数据源发生异常（数据源不存在），请重新绑定')
  expect(JSON.stringify(content)).toMatch(/"表".*"留言"/)
  const { initialRefDictIds, initialRefTableIds, checkedTimeStamp } = getState().cloudSpace
  // Only ids that survived the check are remembered as used by the work.
  expect([[...initialRefDictIds], [...initialRefTableIds]]).toEqual([[5], []])
  // Confirming within the same millisecond would give the same stamp as before. One faked reading,
  // a millisecond later, proves that the button sets a new one.
  vi.spyOn(Date, 'now').mockReturnValueOnce(checkedTimeStamp + 1)
  onConfirm!()
  expect(getState().cloudSpace.checkedTimeStamp).toBe(checkedTimeStamp + 1)
})

test('a lost request frees no widget, neither while a work opens nor with a save', async () => {
  // A work opened by somebody else shows only what it refers to, here nothing. This empties the
  // lists left by the test before, so the next work cannot be judged by them.
  await openWork({ json: cloudProject(0, 0), isAuthor: false })
  await check()
  // The three losses last until the first save is over, so opening, checking and saving all have
  // to do without a list. None of them may take that for an empty one.
  await services.fail('GET /velamin/clouddb/user/list/detail', 'drop', 3)
  await openWork({ json: cloudProject(5, 99) })
  await check()
  expect(await save()).toEqual(expect.any(String))
  expect(getBindings()).toEqual([5, 99, ''])
  // Now the list arrives and lacks table 99, so the widget is freed and this save is refused,
  // which lets the user bind it again.
  await expect(save()).rejects.toThrow('CLOUD_SPACE_DATA_ERROR')
  expect(getBindings()).toEqual([5, 0, ''])
})

test('a save frees no widget because a friend has brought an older list', async () => {
  await openWork({ json: cloudProject(5, 8) })
  await check()
  const older = { list: [], isEmitOT: false }
  // The list in the store is now empty although the service still has table 8. A save that trusted
  // the store would free the widget.
  dispatchEditorAction({ type: 'ASYNC_UPDATE_CLOUD_TABLE_LIST', payload: older })
  expect(await save()).toEqual(expect.any(String))
  expect(getBindings()).toEqual([5, 8, ''])
})

test('what the author uses since the last save stays when a co-editor joins', async () => {
  const told = vi.fn<() => void>()
  // Whatever operation is read from this proxy is the same spy, so one check covers every message
  // that could go out to co-editors.
  const clientOp = new Proxy({}, { get: () => told })
  Object.assign(oTHelper, { cloudSpace: { clientOp }, widget: { clientOp } })
  await openWork({ json: cloudProject(0, 0), isAuthor: false })
  await check()
  // Opening and checking the first work may have sent operations; only those sent from the import
  // on are of interest.
  told.mockClear()
  const json = { ...cloudProject(5, 8), cloudDictList: [{ id: 5, name: '新' }] }
  await dispatchAndWait({ type: 'IMPORT_PROJECT_FROM_TO_DOC', payload: { json } })
  await check()
  expect(getBindings()).toEqual([5, 8, ''])
  // The name brought by the document is kept, so the check has not put the author's own list in
  // its place.
  expect(getState().cloudSpace.cloudDictList).toEqual([{ id: 5, name: '新' }])
  expect(told).not.toHaveBeenCalled()
  // The helper is shared by the whole module; the fake channels would otherwise stay in place for
  // the tests that follow.
  oTHelper.dispose()
})

test('the newest answer counts, and others see only what their work refers to', async () => {
  await open()
  // The answer to this first check is held back for half a second, so it arrives after the next
  // work has been opened by someone who is not its author. Were it still taken, the user's own
  // dictionaries would fill the list.
  await services.fail(`GET ${DICTS}`, { delayMs: 500 })
  const late = check()
  await openWork({ json: cloudProject(5, 8), isAuthor: false })
  await late
  expect(getState().cloudSpace.cloudDictList).toEqual([])
})

test('the first save tells the service what the new work uses, and later ones what has changed', async () => {
  await open({ json: cloudProject(5, 8, 8), jsonFrom: 'TEMPLATE' })
  // One of the two reports about used data fails. The save succeeds all the same, and below the
  // dictionary is registered while the table is not.
  await services.fail('POST /velamin/clouddb/reference', { status: 500 })
  const workId = (await save()) as string
  const getNames = async () =>
    [await getCloudDictList(workId), await getCloudTableList(workId)].map((list) =>
      list!.map(({ name }) => name),
    )
  expect(await getNames()).toEqual([['水果价格'], []])

  const free = { widgetId: DICTIONARY, key: 'cloudDictId', value: 0 }
  dispatchEditorAction({ type: 'ASYNC_UPDATE_PROJECT_WIDGET_COMMON_ATTRIBUTE', payload: free })
  await dispatchAndWait({ type: 'ASYNC_SAVE_PROJECT', payload: { isUpdate: true } })
  // The freed dictionary is no longer registered, and the table whose report had failed is now
  // reported after all. A failed report thus stays due until a later save.
  expect(await getNames()).toEqual([[], ['留言簿']])
})

const openFile = (json: object) => open({ json, jsonFrom: 'LOCAL_FILE', sourceTag: 4 })

test("a file's widgets keep the user's own data, and get copies of others' before a save", async () => {
  await open()
  // The request for copies made on opening is lost once, so the copies have to be asked for again
  // before the work is saved.
  await services.fail('POST /velamin/clouddb/v2/copy', 'drop')
  await openFile(cloudProject(6, 8, 9))
  expect(await save()).toEqual(expect.any(String))
  expect(getState().common.isProjectModified).toBe(false)
  const [dictId, , tableId] = getBindings()
  // Dictionary 6 and table 9 belong to others and are replaced by copies with new ids; table 8 is
  // the user's own and keeps its id.
  expect([dictId, tableId]).toEqual([expect.any(Number), expect.any(Number)])
  expect([dictId, tableId]).not.toEqual([6, 9])
  // A check frees what is missing from the user's lists, so unchanged bindings afterwards show
  // that the copies are really there.
  await check()
  expect(getBindings()).toEqual([dictId, 8, tableId])
  // No widget is left waiting for its data.
  expect(loadedWidgetMap.size).toBe(0)
})

// The last number is how many requests fail: enough for both the opening and the first save, so
// that the second save is the first to succeed.
test.each([
  ['the lists', 'GET /velamin/clouddb/user/list/detail', 2],
  ['the copies', 'POST /velamin/clouddb/v2/copy', 4],
])(
  "while %s can't be had, a file's widgets wait, and a later save binds them",
  async (_, route, times) => {
    await open()
    await services.fail(route, { status: 502 }, times)
    await openFile(cloudProject(6, 8, 9))
    await expect.poll(() => getState().common.commonToastInfo.message).toContain('下次保存时')
    await save()
    // The viewer stays unbound after the first save, and the project still counts as modified, so
    // the user has a reason to save again.
    expect(getBindings()[2]).toBe('')
    expect(getState().common.isProjectModified).toBe(true)
    await save()
    expect(getState().common.isProjectModified).toBe(false)
    const [dictId, tableId, sourceId] = getBindings()
    expect(tableId).toBe(8)
    expect([dictId, sourceId]).toEqual([expect.any(Number), expect.any(Number)])
    // A 0 is a number too but means unbound, so it has to be ruled out separately.
    expect([dictId, sourceId]).not.toContain(0)
    await check()
    expect(getBindings()).toEqual([dictId, 8, sourceId])
  },
)

// Each row gives the answer for single ids, the code of the whole answer, the dictionary id left
// afterwards and the text shown. Data that are gone or have no place free the widget; a refusal
// leaves 6 in place. The first text runs on into the widget's title and the button, because
// `textContent` joins everything in the dialog.
test.each([
  [
    'are gone',
    { 6: 'DB_NOT_EXIST' },
    200,
    0,
    '以下控件绑定的云数据源发生异常(数据源不存在)，请重新绑定字典我知道了',
  ],
  ['have no place', undefined, 40400903, 0, '每个用户最多创建20个云字典'],
  ['are refused', undefined, 1, 6, '以下控件绑定的云数据源发生异常(太忙)'],
])('when a file names data that %s, its user hears of it', async (_, data, code, id, text) => {
  await open()
  const reply = { status: 200, body: { code, data, msg: '太忙' } }
  await services.fail('POST /velamin/webdb/v2/admin/dict/copyBatch', reply)
  // With 0 as table, the dictionary is the only thing to be copied, so just one dialog is
  // expected.
  await openFile(cloudProject(6, 0))
  expect(await readDialog()).toContain(text)
  expect(getBindings()).toEqual([id, 0, ''])
})

test('a file waits for its user to sign in, and can be saved then', async () => {
  // Without a user nobody can tell whose data the file names, so the widgets are unbound until the
  // sign-in.
  signIn(null)
  await openFile(cloudProject(5, 8))
  expect(getState().common.confirmDialogInfo).toMatchObject({ title: '用户未登录' })
  expect(getBindings()).toEqual([0, 0, ''])
  const user = { id: 5, nickname: '小满' }
  // `signIn` dispatches the plain `SET_USER_INFO`; this action goes through a handler task, and
  // the bindings 5 and 8 come back after it.
  await dispatchAndWait({ type: 'ASYNC_SET_USER_INFO', payload: user })
  await expect.poll(getBindings).toEqual([5, 8, ''])
  expect(await save()).toEqual(expect.any(String))
})

test('those who build the next work see nothing of the tables before', async () => {
  await openWork({ json: cloudProject(0, 0, 8) })
  // The viewer's table has to be loaded first, otherwise an empty result at the end would prove
  // nothing.
  await expect.poll(() => getState().cloudSpace.cloudTableDataList.size).toBe(1)
  // The rows are held back for 200 ms and arrive when the next work is already open. They have to
  // be dropped, or co-editors would receive a table that their work does not use.
  await services.fail('GET /velamin/clouddb/8/data_list', { delayMs: 200 })
  const payload = { id: 8 }
  const late = dispatchAndWait({ type: 'ASYNC_FETCH_CLOUD_TABLE_DATA', payload })
  await open()
  await late
  expect((await serializeCoEditDocument()).cloudTableDataList).toEqual({})
})

test('slots that showed a removed column of the table show none', async () => {
  const slot = (dataBindings: string) => ({ label: '', widgetId: '', dataBindings })
  const viewer = (id: string, dataSource: number) =>
    widgetRecord({
      id: `NEW_LIST_VIEWER_WIDGET_${id}`,
      attributes: { dataSource, templateSlotMap: { a: slot('81'), b: slot('82') } },
    })
  // Both viewers show columns 81 and 82, but only the first one uses table 8. The second, on table
  // 7, shows that a change is applied by table and not by column id alone.
  await open({ json: projectWith([viewer('1', 8), viewer('2', 7)]) })
  const hasColumns = () => selectCloudTableColumnList(getState()).some(({ id }) => id === 8)
  // The old columns must be in the store before the update, so that 81 is really removed from a
  // known table.
  await expect.poll(hasColumns).toBe(true)
  const columns = [{ id: '82', name: '留言', type: 'text' }]
  const payload = { id: 8, columns }
  dispatchEditorAction({ type: 'ASYNC_UPDATE_CLOUD_TABLE_COLUMNS_DETAIL', payload })
  const getSlots = (id: string) => getWidgetById(`NEW_LIST_VIEWER_WIDGET_${id}`)?.attributes
  // Column 81 is missing from the new list, so slot `a` is emptied while `b` keeps 82. Nothing is
  // awaited after the dispatch: the slots are changed before the sender goes on.
  expect(getSlots('1')?.templateSlotMap).toEqual({ a: slot(''), b: slot('82') })
  expect(getSlots('2')?.templateSlotMap).toEqual({ a: slot('81'), b: slot('82') })
})
