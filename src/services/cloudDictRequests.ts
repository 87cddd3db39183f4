// The requests of cloud dictionaries, which cloud documents are, too. A signature covers texts, while the
// request carries key and value as they are.
import { playerEnvironmentConfig } from '#base/settings.ts'
import { toText } from '#base/values.ts'

import { cloudHttpClient } from './cloudHttpClient.ts'
import type { CloudResponse } from './cloudReplies.ts'
import { sendSignedRequest, type SignedRequest } from './signedRequests.ts'

type Id = number | string

/** Gives the reply whatever its code; fails when there is none, or one with an error status. */
export const sendDictRequest = <Data = unknown>(
  env: 0 | 1,
  request: SignedRequest,
): Promise<CloudResponse<Data>> =>
  sendSignedRequest<Data>(
    { ...request, env },
    { client: cloudHttpClient, config: playerEnvironmentConfig },
  )

export const listDictKeys = (id: Id): SignedRequest => ({
  path: dictPath(id, '/keys'),
  signed: `dictId=${id}`,
})

export const clearDict = (id: Id): SignedRequest => ({
  method: 'delete',
  path: dictPath('clear', `/${encodeURIComponent(id)}`),
  signed: `dictId=${id}`,
})

export const readDictValue = (id: Id, key: unknown): SignedRequest => ({
  path: dictPath(id, '/getvalue'),
  params: { key: toText(key) },
  signed: `dictId=${id}&key=${toText(key)}`,
})

export const setDictValue = (
  id: Id,
  key: unknown,
  type: string,
  value: unknown,
): SignedRequest => ({
  method: 'post',
  path: dictPath(id, '/set'),
  data: { key, type, value },
  signed: JSON.stringify({ key: toText(key), type, value: toText(value) }),
})

/** The service wants an id beside the key, and an empty one does. */
export const removeDictKey = (id: Id, key: unknown, keyId = ''): SignedRequest => ({
  method: 'delete',
  path: dictPath(id, '/remove'),
  params: { key: toText(key), id: keyId },
  signed: `dictId=${id}&id=${keyId}&key=${toText(key)}`,
})

/** Only who sets a value can find the dictionary full. */
export const isDictFull = ({ code }: CloudResponse, { method }: SignedRequest): boolean =>
  code === 40400914 && method === 'post'

const dictPath = (id: Id, rest: string) => `/webdb/try/dict/${encodeURIComponent(id)}${rest}`
