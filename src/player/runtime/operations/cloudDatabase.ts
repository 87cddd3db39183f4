// Cloud databases, the first generation of cloud tables. Programs name them by their own id, not the widget's.
import { toText } from '#base/values.ts'
import { emitEvent } from '#player/core/eventBus.ts'
import { registersAt } from '#player/core/eventPairs.ts'
import { APP_TARGET } from '#player/core/eventTargets.ts'
import { WidgetValidator } from '#player/core/widgetValidator.ts'
import { codedError } from '#services/cloudReplies.ts'
import {
  countCloudDbRows,
  deleteCloudDbRows,
  insertCloudDbRow,
  selectCloudDbRows,
  updateCloudDbRows,
} from '#services/legacyCloudDbClient.ts'
import type { WidgetRecord } from '#work/records.ts'

import { runCloudOperation, type ResultHandler } from '../cloudOperation.ts'
import { findCloudColumn, toRowLists } from '../cloudRows.ts'

/**
 * Runs insert, delete, update, query and count requests on cloud databases. Each exported
 * operation hands its work to run as a body, and run's tell turns a failure into a CLOUD_DB_ERROR
 * event and a log entry. initializeCloudDBWidget must fill cloudDbWidgetInfo first, since both the
 * column lookup and the name given in errors read from it. For a database missing there,
 * operations that name a column fail with E2, while insert and count still go to the service.
 */
interface DatabaseInfo {
  name: string
  columnInfo?: { id: unknown; name: unknown }[]
}

/** By the texts of their ids: what the work knows of its databases. */
const cloudDbWidgetInfo = new Map<string, DatabaseInfo>()

/**
 * Entries of an earlier call stay. Of two widgets with the same cloudDbId the later one wins.
 */
export function initializeCloudDBWidget(widgetMap: Record<string, WidgetRecord>): void {
  for (const { type, attributes } of Object.values(widgetMap)) {
    if (type !== 'CLOUD_DB_WIDGET') continue
    const { cloudDbId, columns, name } = attributes as Record<string, unknown>
    // The list moves from columns to columnInfo, where findColumn reads it. The cast checks
    // nothing, so a missing list stays undefined until findColumn puts an empty one in its place.
    cloudDbWidgetInfo.set(toText(cloudDbId), { columnInfo: columns, name } as DatabaseInfo)
  }
}

export const onCloudDBError = registersAt('CLOUD_DB_ERROR', APP_TARGET)

/**
 * Takes the JSON text that tell builds, and throws on anything else that doesn't parse. Handlers
 * get the name and the error text; the code in the JSON is not passed on.
 */
export function emitCloudDBError(failure: string): void {
  const { cloudDBName, errorInfo } = JSON.parse(failure) as Record<string, unknown>
  emitEvent('CLOUD_DB_ERROR', APP_TARGET, cloudDBName, errorInfo)
}

/** The row is a list, or a text with a comma between its values. */
export const cloudDBInsert = (
  databaseId: unknown,
  row: unknown,
  onSuccess: ResultHandler,
  onFailure: ResultHandler,
): Promise<unknown> =>
  run(databaseId, onSuccess, onFailure, async () => {
    // There is no quoting: "a,b" becomes two values, so a value that holds a comma itself has to
    // come in a list.
    const values: unknown = typeof row === 'string' ? row.split(',') : row
    if (!Array.isArray(values)) throw badRow('插入数据格式错误')
    // One filled value is enough, so ",5" passes and "," doesn't. An empty list is refused too,
    // because every is true for it.
    if (values.every((value) => value === '')) throw badRow('插入空数据错误')
    await insertCloudDbRow(databaseId, values)
  })

export const cloudDBDelete = (
  databaseId: unknown,
  column: unknown,
  operator: unknown,
  value: unknown,
  onSuccess: ResultHandler,
  onFailure: ResultHandler,
): Promise<unknown> =>
  run(databaseId, onSuccess, onFailure, async () => {
    await deleteCloudDbRows(databaseId, findColumn(databaseId, column), operator, value)
  })

export const cloudDBUpdate = (
  databaseId: unknown,
  column: unknown,
  operator: unknown,
  value: unknown,
  changedColumn: unknown,
  newValue: unknown,
  onSuccess: ResultHandler,
  onFailure: ResultHandler,
): Promise<unknown> =>
  run(databaseId, onSuccess, onFailure, async () => {
    // Both columns are looked up before the request is made, so an unknown one in either place
    // fails with E2 and changes nothing.
    const [id, changedId] = [column, changedColumn].map((one) => findColumn(databaseId, one))
    await updateCloudDbRows(databaseId, id, operator, value, changedId, newValue)
  })

export const cloudDBQuery = (
  databaseId: unknown,
  column: unknown,
  operator: unknown,
  value: unknown,
  onSuccess: ResultHandler,
  onFailure: ResultHandler,
): Promise<unknown> =>
  run(databaseId, onSuccess, onFailure, async () => {
    const id = findColumn(databaseId, column)
    const selected = await selectCloudDbRows(databaseId, id, operator, value)
    // The outer list holds the results for the handler, and all the rows together are the first of
    // them. A missing selection is passed on as it is.
    return selected && [toRowLists(selected)]
  })

/** Counts the rows for "row", else the columns. */
export const cloudDBQueryByCount = (
  databaseId: unknown,
  kind: unknown,
  onSuccess: ResultHandler,
  onFailure: ResultHandler,
): Promise<unknown> =>
  run(databaseId, onSuccess, onFailure, async () => [await countCloudDbRows(databaseId, kind)])

const run = (
  databaseId: unknown,
  onSuccess: ResultHandler,
  onFailure: ResultHandler,
  body: () => Promise<unknown[] | void>,
) =>
  runCloudOperation({
    body,
    onSuccess,
    onFailure,
    networkTexts: /network error|timeout/i,
    // With isOfHandler set, the lookup is skipped and the event carries an empty name, as it does
    // for an unknown database.
    tell({ text, code, isOfHandler }) {
      const info = isOfHandler ? undefined : cloudDbWidgetInfo.get(toText(databaseId))
      const cloudDBName = info?.name ?? ''
      emitCloudDBError(JSON.stringify({ cloudDBName, errorInfo: text, code }))
      WidgetValidator.log({ type: 'error', message: text })
    },
  })

/**
 * An unknown database and an unknown column end in the same E2 error, since the former counts as
 * having no columns.
 */
function findColumn(databaseId: unknown, column: unknown): unknown {
  const columns = cloudDbWidgetInfo.get(toText(databaseId))?.columnInfo ?? []
  const found = findCloudColumn(columns, column)
  if (!found) throw codedError({ msg: '所选列不存在', code: 'E2' })
  return found.id
}

const badRow = (msg: string) => codedError({ msg, code: 'E1' })
