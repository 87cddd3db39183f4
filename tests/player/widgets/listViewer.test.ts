import 'fake-indexeddb/auto'
import { beforeEach, expect, test } from 'vitest'

import type { RuntimeLogRecord } from '#player/core/runtimeLog.ts'
import * as Tovi from '#player/operations.ts'
import { getWidgetAttributes } from '#player/runtime/widgetAccess.ts'
import type { ListViewerAttributes } from '#player/widgets/listViewer/listViewerModel.ts'
import { gridDataStore } from '#services/gridStore.ts'

import { openWork, runProgram, watchLog } from '../openWork.ts'
import { LIST, listViewer, TABLE, tableWidget } from './listViewerWork.ts'

const CLOUD_LIST = 'NEW_LIST_VIEWER_WIDGET_2'
let log: RuntimeLogRecord[]

beforeEach(async () => {
  await gridDataStore.clear()
  const widgets = [
    tableWidget('小明', '小红', '小兰'),
    ...listViewer(),
    ...listViewer({ dataSource: 12 }, { id: CLOUD_LIST }),
  ]
  openWork(widgets)
  await Tovi.initializeGridMap(Object.fromEntries(widgets.map((one) => [one.id, one])))
  log = watchLog()
})

const attributes = () => getWidgetAttributes(LIST) as ListViewerAttributes
const bindings = () =>
  Object.values(attributes().templateSlotMap!).map(({ dataBindings }) => dataBindings)
const logged = () => log.map(({ message }) => message.replace(/^%{TOVI_player\/(.*)}$/, '$1'))

test.each([
  ['Width', '199', 300, ['valueOutOfRange']],
  ['Width', '428', 428, []],
  ['Width', '"300"', 300, ['argNotNumber']],
  ['Height', '99', 400, ['valueOutOfRange']],
  ['Height', '926', 926, []],
  ['Height', 'NaN', 400, ['valueOutOfRange']],
])('setting the %s to %s gives %d', (side, value, result, messages) => {
  runProgram(`Tovi.setListViewerWidget${side}('${LIST}', ${value})`)
  expect(runProgram(`return Tovi.getListViewerWidget${side}('${LIST}')`)).toBe(result)
  expect(logged()).toEqual(messages)
})

test('a data source is read by name and taken by name or id, which empties the slots', () => {
  expect(Tovi.getListViewerWidgetDataSource(LIST)).toBe('朋友')
  expect(Tovi.getListViewerWidgetDataSource(CLOUD_LIST)).toBe(12)
  Tovi.setListViewerWidgetDataSource(LIST, '没有')
  Tovi.setListViewerWidgetDataSource(LIST, 12)
  expect(logged()).toEqual(['listViewerDataSourceNotExists', 'mustToBeString'])
  expect(bindings()).toEqual(['COLUMN_a', 'COLUMN_b'])

  Tovi.setListViewerWidgetDataSource(LIST, '朋友')
  expect([attributes().dataSource, bindings()]).toEqual([TABLE, ['', '']])
  Tovi.setListViewerChildWidgetBindColumn(LIST, 'titleSlot', '头像')
  Tovi.setListViewerChildWidgetBindColumn(LIST, 'titleSlot', '电话')
  Tovi.setListViewerChildWidgetBindColumn(CLOUD_LIST, 'titleSlot', '姓名')
  expect(bindings()).toEqual(['COLUMN_b', ''])
  expect(logged().slice(2)).toEqual(['gridColumnNotExists', 'gridColumnNotExists'])
})

test.each([
  // A bound slot takes its content from the table, and gives it there.
  [LIST, 2, 'content', '小新', '小新', ['小明', '小新', '小兰'], []],
  [LIST, 2, 'content', { a: 1 }, '{"a":1}', ['小明', '{"a":1}', '小兰'], []],
  [LIST, 1.5, 'content', '小新', undefined, undefined, []],
  [LIST, 3, 'color', '#ff0000', '#ff0000', undefined, []],
  [LIST, 2, 'color', 'reddish', '#333', undefined, ['argNotColor']],
  [LIST, 4, 'color', '#ff0000', undefined, undefined, ['gridRowNotExists', 'gridRowNotExists']],
  [LIST, '1', 'color', '#ff0000', undefined, undefined, ['argNotNumber', 'argNotNumber']],
  // Nothing is known here of a cloud table's rows.
  [CLOUD_LIST, 0, 'content', '云', '云', undefined, []],
])(
  'in %s row %s the title takes %s %j as %j',
  async (id, row, attribute, value, result, names, messages) => {
    const before = getWidgetAttributes(id)?.dataUpdatedAt
    Tovi.setListViewerChildWidgetAttribute(id, row, 'titleSlot', attribute, value)
    const isChanged = getWidgetAttributes(id)?.dataUpdatedAt !== before
    expect(isChanged).toBe(result !== undefined && !messages.length)
    const read = Tovi.getListViewerChildWidgetAttribute(id, row, 'titleSlot', attribute)
    expect(read).toEqual(result)
    expect(logged()).toEqual(messages)
    expect(Tovi.tableDataGetColumnData(TABLE, 1)).toEqual(names ?? ['小明', '小红', '小兰'])
    const stored = async () => (await gridDataStore.get(TABLE))?.data.map((one) => one.COLUMN_a)
    await expect.poll(stored).toEqual(names)
  },
)

test('a cell changed through one list is drawn in all lists of its table', () => {
  const other = 'LIST_VIEWER_WIDGET_other'
  openWork([...listViewer(), ...listViewer({}, { id: other })])
  Tovi.setListViewerChildWidgetAttribute(LIST, 1, 'titleSlot', 'content', '小新')
  expect(getWidgetAttributes(other)?.dataUpdatedAt).toBeDefined()
})
