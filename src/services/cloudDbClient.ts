// What programs and list viewers ask of cloud tables. The editor's requests are in cloudSpaceClient.ts.
import { toText } from '#base/values.ts'

import { dataOf, type CloudResponse } from './cloudReplies.ts'
import {
  callTable,
  countRequest,
  queryOf,
  rowsRequest,
  signedCondition,
  tablePath,
} from './cloudTableRequests.ts'
import { sendSignedRequest } from './signedRequests.ts'

type Id = number | string

/** Its cells by the ids of their columns. */
export interface CloudTableRow {
  rowId: Id
  [columnId: string]: unknown
}

export interface CloudColumn {
  id: Id
  name: string
  type: string
}

export interface SelectedRows {
  columns?: CloudColumn[]
  records?: { values: Record<string, unknown> }[]
}

export interface StoredRows {
  records: { record_id: Id; values: Record<string, unknown> }[]
}

/** The code of an insert whose row was stored without the values that had no column. */
export const CLOUD_COLUMN_OVERFLOW_CODE = 40500000

const CLOUD_ERROR_MESSAGES: Readonly<Record<number, string>> = {
  40400100: '用户未授权',
  40400915: '当前用户无操作权限',
  40400916: '行为空或不存在',
  40400917: '列为空或不存在',
  40400919: '容量已达上限',
  40400926: '数据源不存在',
  40400927: '超过最大数据库数量',
  40400931: '存储的数据超出单元格限制(1k个字符)',
  [CLOUD_COLUMN_OVERFLOW_CODE]: '存储的数据超出当前列数，溢出部分存储失败',
}

/** The first 500 rows; undefined when the reply has no data. */
export async function listCloudTableRows(tableId: Id): Promise<CloudTableRow[] | undefined> {
  const reply = await sendSignedRequest<StoredRows>({
    path: tablePath(tableId, 'list'),
    params: { offset: 0, limit: 500 },
    signed: `id=${tableId}&limit=500&offset=0`,
    env: 1,
  })
  return rowsOf(reply)
}

/** One entry for each table. */
export async function getCloudTableColumns(
  tableIds: Id[],
): Promise<{ columns: CloudColumn[] }[] | undefined> {
  const ids = tableIds.join(',')
  const reply = await sendSignedRequest<{ columns: CloudColumn[] }[]>({
    path: '/clouddb/v2/runtime/list',
    params: { db_ids: ids },
    signed: `ids=[${ids}]`,
    env: 1,
  })
  return explainedDataOf(reply)
}

export function insertCloudTableRow(tableId: Id, values: string[]): Promise<unknown> {
  const data = { values }
  const request = rowsRequest(1, 'post', tableId, 'insert', data)
  return callTable(request, (reply) => {
    const isOverflow = reply.code === 200 && reply.data === '插入数据与列属性不匹配'
    return explainedDataOf(isOverflow ? { ...reply, code: CLOUD_COLUMN_OVERFLOW_CODE } : reply)
  })
}

export function deleteCloudTableRows(
  tableId: Id,
  columnId: Id,
  operator: unknown,
  value: unknown,
): Promise<unknown> {
  const query = queryOf(signedCondition(columnId, operator, value))
  return callTable(rowsRequest(1, 'put', tableId, 'delete', query), dataOf)
}

export function updateCloudTableRows(
  tableId: Id,
  columnId: Id,
  operator: unknown,
  value: unknown,
  changedColumnId: Id,
  newValue: unknown,
): Promise<unknown> {
  const query = queryOf(signedCondition(columnId, operator, value), {
    column_id: changedColumnId,
    value: toText(newValue),
  })
  return callTable(rowsRequest(1, 'put', tableId, 'update', query), dataOf)
}

export function selectCloudTableRows(
  tableId: Id,
  columnId: Id,
  operator: unknown,
  value: unknown,
): Promise<SelectedRows | undefined> {
  const request = rowsRequest(
    1,
    'post',
    tableId,
    'select',
    queryOf({ op: operator, column_id: columnId, value }),
    queryOf(signedCondition(columnId, operator, value)),
  )
  return callTable(request, explainedDataOf<SelectedRows>)
}

/** Counts the rows for "row", else the columns. */
export async function countCloudTableRows(tableId: Id, kind: unknown): Promise<number | undefined> {
  const request = await countRequest(1, tableId, kind)
  return callTable(request, explainedDataOf<number>)
}

export function clearCloudTable(tableId: Id): Promise<unknown> {
  const path = `/clouddb/v2/runtime/${encodeURIComponent(tableId)}/clear`
  const request = { method: 'put', path, data: {}, signed: `id=${tableId}` } as const
  return callTable(request, explainedDataOf)
}

/** As dataOf, with our text for the reply's code in the place of the service's own. */
export const explainedDataOf = <Data>(reply: CloudResponse<Data>): Data | undefined =>
  dataOf({ ...reply, msg: explainCode(reply.code) })

export const explainCode = (code: number): string => CLOUD_ERROR_MESSAGES[code] ?? 'network error'

export function rowsOf(reply: CloudResponse<StoredRows>): CloudTableRow[] | undefined {
  if (reply.code !== 200) throw new Error(reply.msg)
  return reply.data?.records.map(({ record_id, values }) => ({ rowId: record_id, ...values }))
}
