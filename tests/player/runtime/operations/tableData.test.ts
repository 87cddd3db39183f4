/*
 * Checks the table operations against an IndexedDB that the first import puts into the global
 * scope, ahead of the modules that use it. Each test starts from a cleared store and two tables
 * with the same rows, changes them through the operations, and compares three places: the rows in
 * memory, the stored record and what the host is told. Calling start again over the same store
 * stands for a restart. Failures are brought about by mocks that reject a set number of calls, so
 * the order of reads and writes matters in those tests.
 */
import 'fake-indexeddb/auto'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { postDataWatch } from '#player/core/hostMessages.ts'
import type { RuntimeLogRecord } from '#player/core/runtimeLog.ts'
import * as Tovi from '#player/operations.ts'
import { getWidgetAttributes } from '#player/runtime/widgetAccess.ts'
import { gridDataStore } from '#services/gridStore.ts'
import { editorWidgetMap } from '#work/editorWidgetMap.ts'
import type { GridRecord, WidgetRecord } from '#work/records.ts'

import { openWork, runProgram, watchLog, widgetRecord } from '../../openWork.ts'

// The spy option keeps the real functions working and only records their calls.
vi.mock('#player/core/hostMessages.ts', { spy: true })

const TABLE = 'TABLE_DATA_WIDGET_1'
const header = { COLUMN_a: { field: '姓名' }, COLUMN_b: { field: '年龄' } }
/**
 * Without a third argument the cell is left out altogether, not set to undefined. Row r2 therefore
 * has no age, and reading it gives an empty string.
 */
const row = (rowId: string, COLUMN_a: string, COLUMN_b?: string) =>
  ({ rowId, COLUMN_a, ...(COLUMN_b !== undefined && { COLUMN_b }) }) as GridRecord['data'][number]
const db = { header, data: [row('r1', '小明', '8'), row('r2', '小红')] }
const table = widgetRecord({ id: TABLE, title: '同学', attributes: { db } })
/**
 * Has the same rows as the other table but another kind of id, and after a restart its stored rows
 * are treated differently.
 */
const older = widgetRecord({ id: 'DATABASE_WIDGET_1', title: '旧表', attributes: { db } })

let log: RuntimeLogRecord[]

beforeEach(async () => {
  await gridDataStore.clear()
  log = watchLog()
  await start([table, older])
})
afterEach(() => void vi.restoreAllMocks())

/**
 * Leaves the store alone, so a second call within a test opens the works over whatever the first
 * run has stored.
 */
async function start(widgets: WidgetRecord[]): Promise<void> {
  openWork(widgets)
  await Tovi.initializeGridMap(Object.fromEntries(widgets.map((one) => [one.id, one])))
}

const names = (id = TABLE) => Tovi.tableDataGetColumnData(id, '姓名')
/**
 * Takes the key out of its wrapper: %{TOVI_player/rowNotExists} becomes rowNotExists.
 */
const logged = () => log.map(({ message }) => message.replace(/^%{TOVI_player\/(.*)}$/, '$1'))
/**
 * Gives undefined when the table has no record, which differs from the empty list of a table whose
 * rows were all deleted.
 */
const storedNames = async () =>
  (await gridDataStore.get(TABLE))?.data.map((one) => one.COLUMN_a ?? '')

test.each([
  // Columns by place, id and name; rows and columns go to the nearest whole number.
  ['GetValueByColumnAndRow', '1, 1', '小明', []],
  ['GetValueByColumnAndRow', '"COLUMN_a", 1.6', '小红', []],
  ['GetValueByColumnAndRow', '"年龄", 2', '', []],
  ['GetValueByColumnAndRow', '2.4, 1', '8', []],
  ['GetValueByColumnAndRow', '3, 1', undefined, ['columnNotExists']],
  ['GetValueByColumnAndRow', '0, 1', undefined, ['columnNotExists']],
  ['GetValueByColumnAndRow', '1, 3', undefined, ['rowNotExists']],
  ['GetValueByColumnAndRow', '1, NaN', undefined, ['rowNotExists']],
  ['GetValueByColumnAndRow', '1, "1"', undefined, ['argNotNumber']],
  ['GetRowByIndex', '2', { 姓名: '小红', 年龄: '' }, []],
  ['GetRowByIndex', '0', undefined, ['rowNotExists']],
  ['GetLastRow', '', { 姓名: '小红', 年龄: '' }, []],
  ['GetColumnData', '"年龄"', ['8', ''], []],
  ['GetColumnData', '"电话"', undefined, ['columnNotExists']],
  ['GetRowLength', '', 2, []],
])('reading with %s(%s) gives %j', (operation, args, result, messages) => {
  // The arguments are pasted in as source text, and empty ones leave a trailing comma, which a
  // call allows. For example, row 1.6 counts as 2 and gives 小红, and column 2.4 counts as 2 and
  // gives the age 8.
  expect(runProgram(`return Tovi.tableData${operation}('${TABLE}', ${args})`)).toEqual(result)
  expect(logged()).toEqual(messages)
})

test.each([
  ['SetValueByColumnAndRow', '1, 2, [1, "二"]', ['小明', '[1,"二"]'], []],
  ['SetValueByColumnAndRow', '"姓名", 1, null', ['null', '小红'], []],
  ['SetValueByColumnAndRow', '1, 0, 5', ['小明', '小红'], ['rowNotExists']],
  ['InsertRowByIndex', '1, { COLUMN_a: 12 }', ['12', '小明', '小红'], []],
  ['InsertRowByIndex', '10, { COLUMN_a: "尾" }', ['小明', '小红', '尾'], []],
  ['InsertRowByIndex', '0.4, { COLUMN_a: "无" }', ['小明', '小红'], ['rowNotExists']],
  ['InsertLastRow', '{ COLUMN_a: { n: 1 } }', ['小明', '小红', '{"n":1}'], []],
  ['InsertLastRow', 'undefined', ['小明', '小红', ''], []],
  ['DeleteRowByIndex', '1', ['小红'], []],
  ['DeleteRowByIndex', '3', ['小明', '小红'], ['rowNotExists']],
  ['DeleteLastRow', '', ['小明'], []],
  ['DeleteAllRow', '', [], []],
])('after %s(%s) the names are %j', async (operation, args, result, messages) => {
  // Reads the names during the call, since a listener must already find the changed rows.
  const onChange = vi.fn<() => void>(() => expect(names()).toEqual(result))
  Tovi.onTableDataChange(TABLE, onChange)
  runProgram(`Tovi.tableData${operation}('${TABLE}', ${args})`)
  expect(names()).toEqual(result)
  expect(logged()).toEqual(messages)
  // A refused operation logs a message and must call no listener. Row 0.4 counts as 0 and is
  // refused, while row 10 is past the end and the new row goes last.
  const isChanged = !messages.length
  expect(onChange).toHaveBeenCalledTimes(Number(isChanged))
  // Takes the very function that was registered, so it has to be kept in a variable.
  Tovi.removeEventListener('CHANGE', TABLE, onChange)
  // After a refused operation there is no record at all, because opening a table does not store
  // it; only a change does.
  await expect.poll(storedNames).toEqual(isChanged ? result : undefined)
})

// Unlike a missing row or column, a missing table leaves no message in the log.
test('an operation on a missing table does nothing', () => {
  expect(runProgram(`return Tovi.tableDataGetLastRow('x')`)).toBeUndefined()
  expect(runProgram(`return Tovi.tableDataGetRowLength('x')`)).toBe(0)
  expect(log).toEqual([])
})

test('changed rows outlive a restart; older works keep their rows, with the changed cells', async () => {
  for (const id of [TABLE, older.id]) {
    // Changes row 2 first, as the insertion after it moves that row to place 3: 小明, 小红 becomes 小明,
    // 小兰 and then 新, 小明, 小兰.
    Tovi.tableDataSetValueByColumnAndRow(id, 1, 2, '小兰')
    Tovi.tableDataInsertRowByIndex(id, 1, { COLUMN_a: '新' })
  }
  await expect.poll(storedNames).toEqual(['新', '小明', '小兰'])
  // Only the wait counts here: the read comes after the older table's write, so the restart finds
  // that written.
  await gridDataStore.get(older.id)

  const renamed = { ...db, header: { ...header, COLUMN_a: { field: '名字' } } }
  await start([{ ...table, title: '朋友', attributes: { db: renamed } }, older])
  expect(Tovi.tableDataGetColumnData(TABLE, '名字')).toEqual(['新', '小明', '小兰'])
  // The inserted row is gone, but 小兰 is still in the row where it was set. Going by place in the
  // stored rows would have given 新, 小明.
  expect(names(older.id)).toEqual(['小明', '小兰'])
})

test('a table that the device has no room for keeps its changes, and is never shown as stored', async () => {
  const failure = new DOMException('full', 'QuotaExceededError')
  vi.spyOn(gridDataStore, 'put').mockRejectedValueOnce(failure)
  const told = vi.spyOn(console, 'error').mockReturnValue()
  // Drops the calls recorded so far, so that the check below sees only those caused by the refused
  // write.
  vi.mocked(postDataWatch).mockClear()
  Tovi.tableDataDeleteLastRow(TABLE)
  await expect.poll(() => told.mock.lastCall).toContain(failure)
  expect(names()).toEqual(['小明'])
  expect(postDataWatch).not.toHaveBeenCalled()

  Tovi.tableDataInsertLastRow(TABLE, { COLUMN_a: '小兰' })
  await expect
    .poll(() => vi.mocked(postDataWatch).mock.lastCall?.slice(0, 3))
    .toEqual(['SCREEN_1', 'TABLE_DATA_WIDGET', TABLE])
  // No polling is needed, since the host is told only once the table is stored. The write carries
  // the earlier deletion too, so 小红 is missing.
  expect(await storedNames()).toEqual(['小明', '小兰'])
})

test('a table that cannot be read starts with the rows of the work, and hides no others', async () => {
  for (const id of [TABLE, older.id]) {
    await gridDataStore.put({ id, header, data: [row('r1', '小兰')] })
  }
  const broken = new Error('broken')
  vi.spyOn(gridDataStore, 'getAll').mockRejectedValueOnce(broken)
  // When the read of all tables fails, they are read one by one. The first of these reads is for
  // the first table, which falls back to the rows of the work; the second table is read as usual.
  vi.spyOn(gridDataStore, 'get').mockRejectedValueOnce(broken)
  const told = vi.spyOn(console, 'error').mockReturnValue()
  await start([table, older])
  expect(told.mock.lastCall?.[0]).toBe('indexed idxDB.getAll catch')
  expect([names(), names(older.id)]).toEqual([
    ['小明', '小红'],
    ['小兰', '小红'],
  ])
})

test('rows that the full storage hides at the start outlive the run, and others are stored', async () => {
  await gridDataStore.put({ id: TABLE, header, data: [row('r9', '很久以前')] })
  const isFull = new Error('full')
  vi.spyOn(gridDataStore, 'getAll').mockRejectedValueOnce(isFull)
  // Both tables at the start, and the first change.
  for (let count = 0; count < 3; count++) {
    vi.spyOn(gridDataStore, 'get').mockRejectedValueOnce(isFull)
  }
  vi.spyOn(gridDataStore, 'put').mockRejectedValueOnce(isFull)
  const told = vi.spyOn(console, 'error').mockReturnValue()
  await start([table, older])
  // Each deletion has to be reported before the next step, so that the rejections are used up in
  // order: the count of reports reaches 2, then 3.
  for (const count of [2, 3]) {
    Tovi.tableDataDeleteLastRow(TABLE)
    await expect.poll(() => told.mock.calls).toHaveLength(count)
  }
  Tovi.tableDataSetValueByColumnAndRow(older.id, 1, 1, '小兰')
  await expect
    .poll(async () => (await gridDataStore.get(older.id))?.data[0])
    .toEqual(row('r1', '小兰', '8'))
  // The record that could not be read at the start is still whole: neither deletion has written
  // the rows of the work over it.
  expect(await storedNames()).toEqual(['很久以前'])
})

test('list viewers draw again when their tables change, also twice within a millisecond', async () => {
  const viewer = (id: string, dataSource: string) =>
    widgetRecord({ id, attributes: { dataSource } })
  const ids = ['NEW_LIST_VIEWER_WIDGET_1', 'NEW_LIST_VIEWER_WIDGET_2', 'LIST_VIEWER_WIDGET_1']
  await start([table, viewer(ids[0]!, TABLE), viewer(ids[1]!, 'x'), viewer(ids[2]!, TABLE)])
  const stamps = () => ids.map((id) => getWidgetAttributes(id)?.dataUpdatedAt as number)
  // Only the first viewer should change. The second has another data source, and the third shows
  // the same table but is of another kind.
  const [first, ...others] = stamps()
  Tovi.tableDataDeleteLastRow(TABLE)
  const [second] = stamps()
  // Follows at once, so the clock may still show the same millisecond; the stamp must grow all the
  // same for the viewer to notice.
  Tovi.tableDataDeleteLastRow(TABLE)
  const [third, ...sameOthers] = stamps()
  expect(second).toBeGreaterThan(first!)
  expect(third).toBeGreaterThan(second!)
  expect(sameOthers).toEqual(others)
})

test('stored rows take on new columns cell by cell, from the first row', async () => {
  const stored = { id: TABLE, header, data: [row('r1', 'a', '1'), row('r2', 'b'), row('r3', 'c')] }
  await gridDataStore.put(stored)
  const changed = {
    id: TABLE,
    header: { COLUMN_a: { field: '名字' }, COLUMN_c: { field: '电话' } },
    data: [
      { rowId: 'r1', COLUMN_c: 'x1' },
      { rowId: 'r2', COLUMN_c: 'x2' },
    ],
  }
  // Cells of COLUMN_a come from the stored rows and those of COLUMN_c from the changed ones.
  // COLUMN_b is not in the new header and falls away, while r3, which has no changed row, gets an
  // empty COLUMN_c.
  expect(await Tovi.TableDataSynchronizeIndexedDB(TABLE, stored, changed)).toEqual({
    id: TABLE,
    header: changed.header,
    data: [
      { rowId: 'r1', COLUMN_a: 'a', COLUMN_c: 'x1' },
      { rowId: 'r2', COLUMN_a: 'b', COLUMN_c: 'x2' },
      { rowId: 'r3', COLUMN_a: 'c', COLUMN_c: '' },
    ],
  })
})

test('the editor can give a stored table its first rows again', async () => {
  await gridDataStore.put({ id: TABLE, header, data: [] })
  // The reset takes the first rows from the editor's own map, so the table has to be entered there
  // before the call.
  editorWidgetMap.set(TABLE, table)
  await Tovi.resetTableDataIndexedDB(TABLE)
  expect(await gridDataStore.get(TABLE)).toEqual({ id: TABLE, name: '同学', ...db })
  // Asks for the same object, not an equal one: the host gets the db of the widget itself.
  expect(vi.mocked(postDataWatch).mock.lastCall?.[3]).toBe(db)
})
