// The small tables that come with a work. The program changes a copy, which the device keeps.
import { generateId } from '#base/ids.ts'
import { roundHalfUp } from '#base/numbers.ts'
import { isPlainObject, toJsonText, toText } from '#base/values.ts'
import { emits, registersFor } from '#player/core/eventPairs.ts'
import { tableDataMap } from '#player/core/runtimeDataMaps.ts'
import { WidgetValidator } from '#player/core/widgetValidator.ts'
import type { GridRecord, GridRow, WidgetRecord } from '#work/records.ts'

import { checkNumber } from '../argumentChecks.ts'
import { redrawListViewers } from '../listViewerUpdates.ts'
import { openTables, storeTable } from '../tableStorage.ts'

const TABLE_TYPES = ['TABLE_DATA_WIDGET', 'DATABASE_WIDGET']

export const onTableDataChange = registersFor('CHANGE')
export const emitTableDataChange = emits('CHANGE')

/** Takes up what earlier runs have stored. */
export async function initializeGridMap(widgetMap: Record<string, WidgetRecord>): Promise<void> {
  const widgets = Object.values(widgetMap).filter(({ type }) => TABLE_TYPES.includes(type))
  if (widgets.length) await openTables(widgets)
}

/** Programs may name tables that are gone: nothing happens then. */
const onTable =
  <Args extends unknown[], Result>(operate: (table: GridRecord, ...args: Args) => Result) =>
  (id: string, ...args: Args): Result | undefined => {
    const table = tableDataMap.get(id)
    return table && operate(table, ...args)
  }

export const tableDataSetValueByColumnAndRow = onTable(
  (table, column: unknown, row: unknown, value: unknown) => {
    const columnId = findColumn(table, column)
    if (columnId === undefined) return
    const index = findRow(table, row)
    if (index === undefined) return
    const changed = { ...table.data[index]!, [columnId]: cellText(value) }
    changeRows(table, replaceAt(table.data, index, 1, changed))
  },
)

export const tableDataInsertRowByIndex = onTable((table, row: unknown, values: unknown) => {
  if (!checkNumber(table.id, row, '行')) return
  const number = roundHalfUp(row)
  if (!checkRowExists(table, number >= 1)) return
  changeRows(table, replaceAt(table.data, number - 1, 0, newRow(values)))
})

export const tableDataInsertLastRow = onTable((table, values: unknown) =>
  changeRows(table, [...table.data, newRow(values)]),
)

export const tableDataDeleteRowByIndex = onTable((table, row: unknown) => {
  const index = findRow(table, row)
  if (index !== undefined) changeRows(table, replaceAt(table.data, index, 1))
})

export const tableDataDeleteLastRow = onTable((table) => {
  if (checkRowExists(table, table.data.length > 0)) changeRows(table, table.data.slice(0, -1))
})

export const tableDataDeleteAllRow = onTable((table) => changeRows(table, []))

export const tableDataGetValueByColumnAndRow = onTable((table, column: unknown, row: unknown) => {
  const columnId = findColumn(table, column)
  if (columnId === undefined) return undefined
  const index = findRow(table, row)
  return index === undefined ? undefined : (table.data[index]![columnId] ?? '')
})

export const tableDataGetRowByIndex = onTable((table, row: unknown) => {
  const index = findRow(table, row)
  return index === undefined ? undefined : readRow(table, table.data[index]!)
})

export const tableDataGetLastRow = onTable((table) => {
  const last = table.data[table.data.length - 1]
  return checkRowExists(table, last) ? readRow(table, last!) : undefined
})

export const tableDataGetColumnData = onTable((table, column: unknown) => {
  const columnId = findColumn(table, column)
  return columnId === undefined ? undefined : table.data.map((row) => row[columnId] ?? '')
})

export const tableDataGetRowLength = (id: string): number => tableDataMap.get(id)?.data.length ?? 0

/** Handlers of the change find the new rows; the author's data watch shows only what is stored. */
function changeRows(table: GridRecord, data: GridRow[]): void {
  const { id } = table
  tableDataMap.set(id, { ...table, data })
  emitTableDataChange(id)
  redrawListViewers(
    ({ type, attributes }) => type === 'NEW_LIST_VIEWER_WIDGET' && attributes.dataSource === id,
  )
  void storeTable(id, { isWatched: true })
}

/** A column by its place (from 1), its id or its name. */
function findColumn({ id, header }: GridRecord, reference: unknown): string | undefined {
  const columnIds = Object.keys(header)
  const columnId =
    typeof reference === 'number'
      ? columnIds[roundHalfUp(reference) - 1]
      : columnIds.find((one) => one === reference || header[one]!.field === reference)
  const input = { type: 'error', messageId: 'columnNotExists', widgetId: id } as const
  return WidgetValidator.condition(columnId !== undefined, input) ? columnId : undefined
}

/** The index of a row that the program numbers from 1. */
function findRow(table: GridRecord, row: unknown): number | undefined {
  if (!checkNumber(table.id, row, '行')) return undefined
  const number = roundHalfUp(row)
  return checkRowExists(table, number >= 1 && number <= table.data.length) ? number - 1 : undefined
}

const checkRowExists = ({ id }: GridRecord, isThere: unknown): boolean =>
  WidgetValidator.condition(isThere, { type: 'error', messageId: 'rowNotExists', widgetId: id })

/** The cells by the names of their columns. */
const readRow = ({ header }: GridRecord, row: GridRow): Record<string, string> =>
  Object.fromEntries(Object.entries(header).map(([id, { field }]) => [field, row[id] ?? '']))

/** The program's own record holds texts from then on, too. */
function newRow(values: unknown): GridRow {
  const cells = (isPlainObject(values) ? values : {}) as Record<string, string>
  for (const [columnId, value] of Object.entries(cells)) cells[columnId] = cellText(value)
  return { rowId: generateId('ROW'), ...cells }
}

const cellText = (value: unknown): string =>
  typeof value === 'object' ? toJsonText(value) : toText(value)

const replaceAt = (rows: GridRow[], index: number, count: number, ...added: GridRow[]) => [
  ...rows.slice(0, index),
  ...added,
  ...rows.slice(index + count),
]
