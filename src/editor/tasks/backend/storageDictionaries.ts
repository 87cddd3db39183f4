// Behind each cloud storage widget is a dictionary that the service keeps, in several data sets: 2 is
// what the editor changes, 0 what the preview uses, 1 what users of the app have.
import { httpClient } from '#base/httpClient.ts'
import { WidgetValidator } from '#player/core/widgetValidator.ts'
import { type CloudResponse, readReply } from '#services/cloudReplies.ts'

import { refusal, serviceAddress } from './requests.ts'

type DataSet = 0 | 1 | 2
const EDITED = { headers: { env: 2 } }

export interface CloudStorageDict {
  id: string
  name: string
}

export interface CloudStorageItem {
  id: string
  key: string
  value?: unknown
  type?: string
}

export interface CloudStorageChanges {
  addItems: readonly Partial<CloudStorageItem>[]
  editItems: readonly Partial<CloudStorageItem>[]
  deleteItems: readonly unknown[]
}

/** The service counts its ids; the editor and the programs know them as texts. */
const withTextId = <Item extends { id: unknown }>(item: Item) => ({ ...item, id: String(item.id) })

/** Gives nothing when the service refuses. */
export async function listCloudStorageDicts(
  workId?: string,
): Promise<CloudStorageDict[] | undefined> {
  const params = { work_id: workId }
  const reply = readReply<CloudStorageDict[]>(await httpClient.get(addressOf(''), { params }))
  if (reply.code === 200) return (reply.data ?? []).map(withTextId)
  logRefusal(reply)
  return undefined
}

/** Gives the id of the new dictionary. */
export async function createCloudStorageDict(name: string): Promise<string> {
  const reply = await send(httpClient.post(addressOf(''), { name }), '网络错误')
  const { data } = accepted<{ id: number }>(reply, { isLogged: true })
  if (!data) throw refusal(reply)
  return String(data.id)
}

export async function renameCloudStorageDict(
  dictId: string,
  name: string,
  workId?: string,
): Promise<boolean> {
  const address = addressOf(`/${encodeURIComponent(dictId)}?${workQuery(workId)}`)
  return Boolean(accepted(await send(httpClient.put(address, { name }))).success)
}

export async function deleteCloudStorageDict(dictId: string): Promise<boolean> {
  const address = addressOf(`/${encodeURIComponent(dictId)}`)
  return Boolean(accepted(await send(httpClient.delete(address))).success)
}

interface CloudStoragePage {
  items: CloudStorageItem[]
  total: number
}

export async function getCloudStorageDictItems(
  dictId: string,
  offset: number,
  limit: number,
  workId?: string,
): Promise<CloudStoragePage> {
  const params = { offset, limit, work_id: workId }
  const address = addressOf(`/${encodeURIComponent(dictId)}`)
  const reply = await send(httpClient.get(address, { params, ...EDITED }))
  const { data } = accepted<CloudStoragePage>(reply, { isLogged: true })
  return { total: 0, ...data, items: (data?.items ?? []).map(withTextId) }
}

/** What the service has made of the changes: new items have got their ids. */
export interface StoredChanges {
  addItems?: { id: number | string; key: string }[]
  deleteItems?: (number | string)[]
}

export async function storeCloudStorageDictValues(
  dictId: string,
  changes: CloudStorageChanges,
  workId?: string,
): Promise<StoredChanges | undefined> {
  const address = addressOf(`/${encodeURIComponent(dictId)}/storevalues?${workQuery(workId)}`)
  const reply = await send(httpClient.post(address, changes, EDITED))
  return accepted<StoredChanges>(reply, { isLogged: true }).data
}

/** Copies the dictionaries' contents into another data set. */
export const migrateCloudStorageDicts = (
  dictIds: readonly string[],
  from: DataSet,
  to: DataSet,
  workId?: string,
): Promise<true[]> =>
  Promise.all(
    dictIds.map(async (db_id): Promise<true> => {
      const body = { db_id, from_env: from, to_env: to }
      const reply = await httpClient.put(addressOf(`/migrate?${workQuery(workId)}`), body)
      accepted(readReply(reply))
      return true
    }),
  )

const addressOf = (path: string) => serviceAddress(`/webdb/admin/dict${path}`)
const workQuery = (workId: string | undefined) =>
  workId === undefined ? '' : `work_id=${encodeURIComponent(workId)}`

/** A request that brings no reply fails with the given text. */
async function send(
  request: Promise<{ data: unknown }>,
  failure = '与服务器通讯出现错误时，通讯网络问题',
): Promise<CloudResponse> {
  try {
    return readReply(await request)
  } catch {
    throw new Error(failure)
  }
}

function accepted<Data>(reply: CloudResponse, { isLogged = false } = {}): CloudResponse<Data> {
  if (reply.code === 200) return reply as CloudResponse<Data>
  if (isLogged) logRefusal(reply)
  throw refusal(reply)
}

const logRefusal = (reply: CloudResponse) =>
  WidgetValidator.log({ type: 'error', message: refusal(reply).message })
