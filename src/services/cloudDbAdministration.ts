// The editor's requests about the cloud databases of a user and of works. A refusal gives an empty result;
// they fail only when the request does.
import { httpClient } from '#base/httpClient.ts'
import { environmentConfig } from '#base/settings.ts'

import type { CloudColumn } from './cloudDbClient.ts'
import { cloudAddress, readReply, type CloudResponse } from './cloudReplies.ts'

type Id = number | string

interface CloudDb {
  name: string
  id: Id
}

export interface CloudDbDetail extends CloudDb {
  primary_column: string
  columns: CloudColumn[]
}

export async function createCloudDb(name: string, workId: Id): Promise<CloudDb> {
  const body = { name, work_id: workId }
  const created = acceptedData<CloudDb>(await httpClient.post(address(''), body))
  return { name: created?.name ?? '', id: created?.id ?? '' }
}

/** "dev" gives those for trying apps in the editor. */
export const getCloudDbListDetail = async (dataSet: string): Promise<CloudDbDetail[] | undefined> =>
  acceptedData(
    await httpClient.get(address('/user/list/detail'), {
      headers: { env: dataSet === 'dev' ? '0' : '1' },
    }),
  )

export const getCloudDbNames = async (): Promise<CloudDb[] | undefined> =>
  acceptedData(await httpClient.get(address('/user/list')))

export async function addCloudDbReference(databaseIds: Id[], workId: Id): Promise<void> {
  const path = `/reference?work_id=${encodeURIComponent(workId)}`
  await httpClient.post(address(path), { db_ids: databaseIds })
}

export async function removeCloudDbReference(databaseId: Id, workId: Id): Promise<void> {
  const [id, work] = [databaseId, workId].map(encodeURIComponent)
  await httpClient.delete(address(`/reference?db_id=${id}&work_id=${work}`))
}

/** Gives the name that the database has now. */
export async function renameCloudDb(
  databaseId: Id,
  name: string,
  workId?: Id,
): Promise<string | undefined> {
  const work = workId === undefined ? '' : `?work_id=${encodeURIComponent(workId)}`
  const path = `/${encodeURIComponent(databaseId)}${work}`
  return acceptedData<CloudDb>(await httpClient.put(address(path), { name }))?.name
}

/** Puts what was tried in the editor into the data that users get. The key of a message tells a failure. */
export async function migrateCloudDbs(databaseIds: readonly Id[]): Promise<string> {
  const ids = databaseIds.map(encodeURIComponent).join(',')
  const { code } = readReply(await httpClient.put(address(`/migrate?db_ids=${ids}`)))
  if (code === 200) return ''
  return `cloudDBPublishError.${code === 40400923 ? 'uniqueColumnError' : 'migrateError'}`
}

const address = (path: string) => cloudAddress(environmentConfig, `/clouddb${path}`)

function acceptedData<Data>(response: { data: unknown }): Data | undefined {
  const { code, data }: CloudResponse<Data> = readReply(response)
  return code === 200 ? data : undefined
}
