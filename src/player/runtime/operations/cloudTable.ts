// Tables in the user's cloud space. A widget names its table; columns have ids, and names that work as well.
import { isNumberOrText, toText } from '#base/values.ts'
import { emitEvent } from '#player/core/eventBus.ts'
import { registersFor } from '#player/core/eventPairs.ts'
import { WidgetValidator } from '#player/core/widgetValidator.ts'
import {
  clearCloudTable,
  CLOUD_COLUMN_OVERFLOW_CODE,
  countCloudTableRows,
  deleteCloudTableRows,
  getCloudTableColumns,
  insertCloudTableRow,
  selectCloudTableRows,
  updateCloudTableRows,
  type CloudColumn,
} from '#services/cloudDbClient.ts'
import { codedError, readCloudFailure } from '#services/cloudReplies.ts'
import { DROPDOWN_PLACEHOLDER_OPTION_VALUE } from '#work/widgetTypes.ts'

import { NOT_A_TEXT, runCloudOperation, type ResultHandler } from '../cloudOperation.ts'
import { findCloudColumn, toRowLists } from '../cloudRows.ts'
import { getWidgetAttributes } from '../widgetAccess.ts'
import { cloudTableDataChange } from './cloudTableRows.ts'

/**
 * Runs row operations on the cloud table that a widget is bound to. run reads the table's id from
 * the widget and passes it to a body, which turns columns into ids and values into cell texts
 * before it sends its request. After an insert, delete, update or clear the body starts
 * cloudTableDataChange, so that list viewers showing the table are redrawn. columnMap is shared by
 * all calls: the first one to name a column of a table fills its entry, and later ones reuse it.
 * Failures end in run's tell, which logs them and emits CLOUD_TABLE_ERROR.
 */
type Kind = 'ADD' | 'SETTER' | 'DELETE' | 'QUERY' | 'CLEAR'

const MAX_CELL_LENGTH = 1000
/**
 * The code of inserts refused before any request: no table is bound, or the row has a value that
 * is no cell.
 */
const INSERT_ERROR = 'INSERT_ERROR'

/** The columns of each table that programs have named columns of, as they were at that time. */
export const columnMap = new Map<number, CloudColumn[]>()

/** The target is "CLOUD_TABLE_" and "ADD", "SETTER", "DELETE", "QUERY" or "CLEAR", whichever the table. */
export const onCloudTableError = registersFor('CLOUD_TABLE_ERROR')

/**
 * Takes the JSON text that tell builds. Handlers get the error text alone, without the code.
 */
export function emitCloudTableError(target: string, failure: string): void {
  const { errorInfo } = JSON.parse(failure) as { errorInfo?: unknown }
  emitEvent('CLOUD_TABLE_ERROR', target, errorInfo)
}

/** The row is a list, or a text with a comma between its values. */
export const cloudTableInsertRow = (
  widgetId: string,
  row: unknown,
  onSuccess: ResultHandler,
  onFailure: ResultHandler,
): Promise<unknown> =>
  run(widgetId, 'ADD', onSuccess, onFailure, async (tableId) => {
    // Stands outside the try, so a bad row fails straight away and is not taken for a reply of the
    // service.
    const cells = toCells(row)
    try {
      await insertCloudTableRow(tableId, cells)
    } catch (failure) {
      // A failure that can't be read gives no code, so the next line throws it on unchanged.
      const { msg, code } = readCloudFailure(failure) ?? {}
      if (code !== CLOUD_COLUMN_OVERFLOW_CODE) throw failure
      // The row is stored, without the values that have no column.
      WidgetValidator.log({ message: msg, widgetId })
    }
    // Not awaited: the insert is done, and its result shouldn't wait for the rows to be read
    // again. A failed read is caught and logged over there.
    void cloudTableDataChange(tableId)
  })

export const cloudTableDeleteRows = (
  widgetId: string,
  column: unknown,
  operator: unknown,
  value: unknown,
  onSuccess: ResultHandler,
  onFailure: ResultHandler,
): Promise<unknown> =>
  run(widgetId, 'DELETE', onSuccess, onFailure, async (tableId) => {
    // One id comes back for each column given, in the same order, which is why the "!" below
    // holds.
    const [columnId] = await resolveColumns(tableId, [column])
    await deleteCloudTableRows(tableId, columnId!, operator, toCell(value))
    void cloudTableDataChange(tableId)
  })

export const cloudTableUpdate = (
  widgetId: string,
  column: unknown,
  operator: unknown,
  value: unknown,
  changedColumn: unknown,
  newValue: unknown,
  onSuccess: ResultHandler,
  onFailure: ResultHandler,
): Promise<unknown> =>
  run(widgetId, 'SETTER', onSuccess, onFailure, async (tableId) => {
    // Both columns go in one call, so the table's columns are fetched once at most.
    const [columnId, changedId] = await resolveColumns(tableId, [column, changedColumn])
    // Both values are converted before the request, so one that is too long or no cell leaves the
    // table unchanged.
    const cells = [toCell(value), toCell(newValue)]
    await updateCloudTableRows(tableId, columnId!, operator, cells[0], changedId!, cells[1])
    void cloudTableDataChange(tableId)
  })

/** The second result numbers the cells of each row from 1. */
export const cloudTableQuery = (
  widgetId: string,
  column: unknown,
  operator: unknown,
  value: unknown,
  onSuccess: ResultHandler,
  onFailure: ResultHandler,
): Promise<unknown> =>
  run(widgetId, 'QUERY', onSuccess, onFailure, async (tableId) => {
    const [columnId] = await resolveColumns(tableId, [column])
    const selected = await selectCloudTableRows(tableId, columnId!, operator, toCell(value))
    // Only a missing selection ends here. An empty list goes on and gives two empty results.
    if (!selected) return
    const rows = toRowLists(selected)
    // The numbers form one flat list: a row of two cells and a row of three give 1, 2, 1, 2, 3.
    return [rows, rows.flatMap((cells) => cells.map((_, index) => index + 1))]
  })

/** Counts the rows for "row", else the columns. */
export const cloudTableQueryByCount = (
  widgetId: string,
  kind: unknown,
  onSuccess: ResultHandler,
  onFailure: ResultHandler,
): Promise<unknown> =>
  run(widgetId, 'QUERY', onSuccess, onFailure, async (tableId) => [
    await countCloudTableRows(tableId, kind),
  ])

export const cloudTableClearAll = (
  widgetId: string,
  onSuccess: ResultHandler,
  onFailure: ResultHandler,
): Promise<unknown> =>
  run(widgetId, 'CLEAR', onSuccess, onFailure, async (tableId) => {
    const result = await clearCloudTable(tableId)
    void cloudTableDataChange(tableId)
    // The service's answer to the clearing is handed on as the only result.
    return [result]
  })

const run = (
  widgetId: string,
  kind: Kind,
  onSuccess: ResultHandler,
  onFailure: ResultHandler,
  body: (tableId: number) => Promise<unknown[] | void>,
) =>
  runCloudOperation({
    async body() {
      // Read again for each operation, so a table bound later is used from the next call on.
      const tableId = getWidgetAttributes(widgetId)?.cloudTableId as number | undefined
      if (!tableId) {
        // An id of 0 counts as unbound too. Only inserts carry a code here.
        throw codedError({ msg: '未绑定数据源', code: kind === 'ADD' ? INSERT_ERROR : undefined })
      }
      return body(tableId)
    },
    onSuccess,
    onFailure,
    networkTexts: /network error|timeout/i,
    tell({ text, code }) {
      WidgetValidator.log({ type: 'error', message: text, widgetId })
      // A failed insert goes to "CLOUD_TABLE_ADD". The widget's id is only in the log, so handlers
      // can't tell from the event which table failed.
      emitCloudTableError(`CLOUD_TABLE_${kind}`, JSON.stringify({ errorInfo: text, code }))
    },
  })

/** Gives the id for an id or a name. What the table doesn't have goes to the service as it is. */
async function resolveColumns(tableId: number, columns: unknown[]): Promise<string[]> {
  // A stored list is used without asking again. Calls that start before the first fetch ends each
  // fetch for themselves.
  const known = columnMap.get(tableId) ?? (await fetchColumns(tableId))
  return columns.map((column) => {
    if (column === DROPDOWN_PLACEHOLDER_OPTION_VALUE) throw new Error('未选择列')
    if (!isNumberOrText(column)) throw new Error(NOT_A_TEXT)
    // With a column of id "c1" and name "Age", both "c1" and "Age" give "c1", while "Other" stays
    // "Other".
    return toText(findCloudColumn(known, column)?.id ?? column)
  })
}

async function fetchColumns(tableId: number): Promise<CloudColumn[]> {
  // The request takes a list of tables; this asks for one, so the first answer is the one wanted.
  const [table] = (await getCloudTableColumns([tableId])) ?? []
  // Nothing is stored for a table that isn't found, so the next call asks again.
  if (!table) return []
  columnMap.set(tableId, table.columns)
  return table.columns
}

/**
 * For single values in conditions and updates. The empty text is a valid cell; a text of 1000
 * passes and one of 1001 doesn't.
 */
function toCell(value: unknown): string {
  const text = cellText(value)
  if (text === undefined) throw new Error(NOT_A_TEXT)
  if (text.length > MAX_CELL_LENGTH) throw new Error('存储的数据超出单元格限制（1k个字符）')
  return text
}

/**
 * "1,2" gives two cells and the number 5 gives one. Anything else that is no list becomes a single
 * undefined, so that the check below refuses it.
 */
function toCells(row: unknown): string[] {
  const values = typeof row === 'string' ? row.split(',') : typeof row === 'number' ? [row] : row
  const cells = Array.isArray(values) ? values.map(cellText) : [undefined]
  // One bad value refuses the whole row, so cells never shift into a neighbouring column.
  if (cells.includes(undefined)) throw codedError({ msg: NOT_A_TEXT, code: INSERT_ERROR })
  return cells as string[]
}

/** Lists, dictionaries, null and nothing are no cells. */
const cellText = (value: unknown): string | undefined =>
  value === undefined || typeof value === 'object' ? undefined : toText(value)
