// The editor's requests about the dictionaries and tables in a user's cloud space, and about the works
// that refer to them.
import { httpClient } from '#base/httpClient.ts'
import { environmentConfig } from '#base/settings.ts'

import { explainCode, explainedDataOf, rowsOf } from './cloudDbClient.ts'
import type { CloudColumn, CloudTableRow, StoredRows } from './cloudDbClient.ts'
import { cloudAddress, dataOf, readReply, type CloudResponse } from './cloudReplies.ts'
import { signRequest } from './requestSigning.ts'

type Id = number | string

export interface CloudDictKey {
  id: Id
  key: string
}

interface CloudDict {
  id: Id
  name: string
}

interface TableDetail {
  columns: CloudColumn[]
}

type CloudTable = CloudDict & TableDetail

/** Gives for each id that of the copy, or the text "DB_NOT_EXIST". */
type Copies = Record<string, Id>

const PAGE = { offset: 0, limit: 1000 }
const ENV = { env: '1' }

/** Those of the user, or of a work. */
export const getCloudDictList = async (workId?: Id) =>
  dataOf(
    await ask<CloudDict[]>({ path: '/webdb/admin/dict', params: { type: 1, work_id: workId } }),
  )

export const getCloudDictDetail = async (dictId: Id) =>
  keysOf(await ask({ path: `/webdb/admin/dict/${segment(dictId)}`, params: PAGE, headers: ENV }))

export const getCloudDictKeys = async (dictId: Id, workId: Id) =>
  keysOf(
    await ask({
      path: `/webdb/v2/admin/${segment(dictId)}/keys`,
      params: { ...PAGE, work_id: workId },
      headers: ENV,
    }),
  )

export const addCloudDictReferences = async (workId: Id, dictIds: Id[]) =>
  accepted(
    await ask({
      method: 'post',
      path: '/webdb/v2/admin/reference',
      params: { work_id: workId },
      data: { dict_ids: dictIds },
    }),
  )

export const removeCloudDictReferences = async (workId: Id, dictIds: Id[]) =>
  accepted(
    await ask({
      method: 'delete',
      path: '/webdb/v2/admin/reference/batch',
      params: { work_id: workId, dict_ids: dictIds.join(',') },
    }),
  )

/** The copies belong to the user who asks. */
export const copyCloudDicts = async (dictIds: Id[]) =>
  dataOf(
    await ask<Copies>({
      method: 'post',
      path: '/webdb/v2/admin/dict/copyBatch',
      data: { dict_ids: dictIds },
    }),
  )

/** Those of the user, or of a work. */
export const getCloudTableList = async (workId?: Id) =>
  dataOf(
    await ask<CloudTable[]>({
      path: '/clouddb/user/list/detail',
      params: { type: 1, work_id: workId },
      headers: ENV,
    }),
  )

export const getCloudTableData = async (tableId: Id): Promise<CloudTableRow[] | undefined> =>
  rowsOf(
    await ask({
      path: `/clouddb/${segment(tableId)}/data_list?offset=0&limit=500`,
      headers: ENV,
    }),
  )

export async function getCloudTableDataOfWork(
  tableId: Id,
  workId: Id,
): Promise<CloudTableRow[] | undefined> {
  const { sign, timestamp } = await signRequest(`id=${tableId}`)
  return rowsOf(
    await ask<StoredRows>({
      path: `/clouddb/v2/${segment(tableId)}/data_list?work_id=${segment(workId)}&offset=0&limit=500`,
      headers: { ...ENV, sign, timestamp: String(timestamp) },
    }),
  )
}

export const addCloudTableReferences = async (workId: Id, tableIds: Id[]) =>
  accepted(
    await ask({
      method: 'post',
      path: '/clouddb/reference',
      params: { work_id: workId },
      data: { db_ids: tableIds },
    }),
  )

export const removeCloudTableReferences = async (workId: Id, tableIds: Id[]) =>
  accepted(
    await ask({
      method: 'delete',
      path: '/clouddb/reference/batch',
      params: { work_id: workId, db_ids: tableIds.join(',') },
    }),
  )

/** The copies belong to the user who asks. */
export const copyCloudTables = async (tableIds: Id[]) =>
  dataOf(
    await ask<Copies>({
      method: 'post',
      path: '/clouddb/v2/copy',
      params: { db_ids: tableIds.join(',') },
      data: {},
    }),
  )

export const getCloudTableDetail = async (tableId: Id) =>
  explainedDataOf(
    await ask<TableDetail>({
      path: `/clouddb/v2/${segment(tableId)}/detail`,
      params: PAGE,
      headers: ENV,
    }),
  )

/** Unlike the others of its kind it fails with the text alone. */
export async function getCloudTableDetailOfWork(
  tableId: Id,
  workId: Id,
): Promise<TableDetail | undefined> {
  const { code, data } = await ask<TableDetail>({
    path: `/clouddb/v2/${segment(tableId)}/detail`,
    params: { ...PAGE, work_id: workId },
    headers: ENV,
  })
  if (code !== 200) throw new Error(explainCode(code))
  return data
}

interface AdministrationRequest {
  method?: 'post' | 'delete'
  path: string
  params?: object
  data?: object
  headers?: Record<string, string>
}

const ask = async <Data>({ path, ...request }: AdministrationRequest) =>
  readReply<Data>(
    await httpClient.request({ ...request, url: cloudAddress(environmentConfig, path) }),
  )

const segment = (id: Id) => encodeURIComponent(id)

function accepted(reply: CloudResponse): CloudResponse {
  dataOf(reply)
  return reply
}

function keysOf(reply: CloudResponse<{ items: CloudDictKey[] }>): CloudDictKey[] | undefined {
  if (reply.code !== 200) throw new Error(reply.msg)
  return reply.data?.items.map(({ id, key }) => ({ id, key }))
}
