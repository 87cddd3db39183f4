// How both generations of cloud tables are asked.
import { deepCopy } from '#base/deepValues.ts'
import { describeRequestFailure } from '#base/httpClient.ts'
import { toText } from '#base/values.ts'

import { codedError, readCloudFailure, type CloudResponse } from './cloudReplies.ts'
import { signRequest } from './requestSigning.ts'
import { sendSignedRequest, type SignedRequest } from './signedRequests.ts'

/** Fails with a coded error, unless there was no reply at all. */
export async function callTable<Data, Result>(
  request: SignedRequest,
  read: (reply: CloudResponse<Data>) => Result,
): Promise<Result> {
  try {
    return read(await sendSignedRequest<Data>(request))
  } catch (failure) {
    console.error('cloud table request failed', describeRequestFailure(failure))
    const told = readCloudFailure(failure)
    throw told ? codedError(told) : failure
  }
}

export const tablePath = (id: unknown, action: string): string =>
  `/clouddb/runtime/${encodeURIComponent(toText(id))}/${action}`

/** The rows of a query are chosen by one condition. An update also names what to put into them. */
export const queryOf = (condition: object, newValue?: object) => ({
  querys: { querys: [condition] },
  ...(newValue && { values: [newValue] }),
})

/** The form of a condition that is signed: its keys in this order, its value as a text. */
export const signedCondition = (columnId: unknown, operator: unknown, value: unknown) => ({
  column_id: columnId,
  op: operator,
  value: toText(value),
})

/** What is signed need not look like what is sent. The program may change its lists right after the call. */
export const rowsRequest = (
  env: 0 | 1,
  method: 'post' | 'put',
  id: unknown,
  action: string,
  data: object,
  signedForm = data,
): SignedRequest => ({
  method,
  path: tablePath(id, action),
  data: deepCopy(data),
  signed: JSON.stringify(signedForm),
  env,
})

/** Anything but "row" counts the columns. */
export async function countRequest(env: 0 | 1, id: unknown, kind: unknown): Promise<SignedRequest> {
  const type = kind === 'row' ? 'RECORD' : 'COLUMN'
  // Signed here: a failure of that comes to the caller as it is.
  const signed = await signRequest(`id=${toText(id)}&type=${type}`)
  return { path: tablePath(id, `count?type=${type}`), signed, env }
}
