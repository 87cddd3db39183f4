// Dictionaries in the user's cloud space: texts under keys. A widget names its dictionary.
import { isNumberOrText, toJsonText, toText } from '#base/values.ts'
import { emits, registersFor } from '#player/core/eventPairs.ts'
import { WidgetValidator } from '#player/core/widgetValidator.ts'
import {
  clearDict,
  isDictFull,
  listDictKeys,
  readDictValue,
  removeDictKey,
  sendDictRequest,
  setDictValue,
} from '#services/cloudDictRequests.ts'
import { codedError } from '#services/cloudReplies.ts'
import type { SignedRequest } from '#services/signedRequests.ts'
import { DROPDOWN_PLACEHOLDER_OPTION_VALUE } from '#work/widgetTypes.ts'

import { NOT_A_TEXT, runCloudOperation, type ResultHandler } from '../cloudOperation.ts'
import { getWidgetAttributes } from '../widgetAccess.ts'

/**
 * Reads and writes texts under keys in the cloud dictionary that a widget is bound to. Each
 * exported operation calls run, which finds the dictionary's id and passes it to a body; the body
 * checks its arguments, builds a request and sends it with ask. Since ask throws for replies with
 * a code other than 200, the bodies deal with data alone. Failures come back to run's tell, which
 * emits CLOUD_DICT_ERROR and logs the text.
 */
type DictId = number | string

/**
 * Both limits count UTF-16 units, so an emoji can take two or more. The error texts below repeat
 * the numbers and have to change with them.
 */
const MAX_KEY_LENGTH = 150
const MAX_VALUE_LENGTH = 2000

/** The target is a widget's id, "_" and "SETTER", "DELETE", "QUERY" or "CLEAR". */
export const onCloudDictError = registersFor('CLOUD_DICT_ERROR')
export const emitCloudDictError = emits<[text: string]>('CLOUD_DICT_ERROR', 1)

export const cloudDictSetKeyValue = (
  widgetId: string,
  key: unknown,
  value: unknown,
  onSuccess: ResultHandler,
  onFailure: ResultHandler,
): Promise<unknown> =>
  run(widgetId, 'SETTER', onSuccess, onFailure, async (dictId) => {
    // Key and value are checked in full before the request is built, so a refused pair is never
    // sent. A key of 150 passes, one of 151 doesn't.
    const name = checkKey(key)
    if (name.length > MAX_KEY_LENGTH) throw new Error('超出key长度限制（150个字符）')
    const text = checkValue(value)
    if (text.length > MAX_VALUE_LENGTH) throw new Error('超出value长度限制（2k个字符）')
    await ask(setDictValue(dictId, name, 'string', text))
  })

export const cloudDictDeleteKey = (
  widgetId: string,
  key: unknown,
  onSuccess: ResultHandler,
  onFailure: ResultHandler,
): Promise<unknown> =>
  run(widgetId, 'DELETE', onSuccess, onFailure, async (dictId) => {
    await ask(removeDictKey(dictId, checkKey(key)))
  })

export const cloudDictGetValueByKey = (
  widgetId: string,
  key: unknown,
  onSuccess: ResultHandler,
  onFailure: ResultHandler,
): Promise<unknown> =>
  run(widgetId, 'QUERY', onSuccess, onFailure, async (dictId) => {
    // Without an entry the list of results is empty, which is not a failure.
    const entry = await ask(readDictValue(dictId, checkKey(key)))
    // The service gives the value behind two others.
    return entry ? [(entry as unknown[])[2]] : []
  })

export const cloudDictGetKeyCount = (
  widgetId: string,
  onSuccess: ResultHandler,
  onFailure: ResultHandler,
): Promise<unknown> =>
  run(widgetId, 'QUERY', onSuccess, onFailure, async (dictId) => {
    const keys = await ask(listDictKeys(dictId))
    // An empty list counts as 0. Only missing data fails, with an error that has no text of its
    // own.
    if (!keys) throw new Error()
    return [(keys as unknown[]).length]
  })

export const cloudDictGetAllKey = (
  widgetId: string,
  onSuccess: ResultHandler,
  onFailure: ResultHandler,
): Promise<unknown> =>
  run(widgetId, 'QUERY', onSuccess, onFailure, async (dictId) => [await ask(listDictKeys(dictId))])

export const cloudDictClearData = (
  widgetId: string,
  onSuccess: ResultHandler,
  onFailure: ResultHandler,
): Promise<unknown> =>
  run(widgetId, 'CLEAR', onSuccess, onFailure, async (dictId) => {
    await ask(clearDict(dictId))
  })

/**
 * The kind only forms the target of the error event. Reading a value, counting and listing keys
 * share "QUERY", so their failures reach the same handlers.
 */
async function run(
  widgetId: string,
  kind: 'SETTER' | 'DELETE' | 'QUERY' | 'CLEAR',
  onSuccess: ResultHandler,
  onFailure: ResultHandler,
  body: (dictId: DictId) => Promise<unknown[] | void>,
): Promise<unknown> {
  // With no widget chosen nothing happens at all: no request, no error event and no call of either
  // handler.
  if (widgetId === DROPDOWN_PLACEHOLDER_OPTION_VALUE) return
  return runCloudOperation({
    async body() {
      // The lookup sits inside the body so that a missing dictionary takes the same way to tell as
      // a failed request. An id of 0 counts as missing.
      const dictId = getWidgetAttributes(widgetId)?.cloudDictId as DictId | undefined
      if (!dictId) throw new Error('未绑定数据源')
      return body(dictId)
    },
    onSuccess,
    onFailure,
    networkTexts: /network error/i,
    tell({ text }) {
      // A failed set on widget "w1" goes to the target "w1_SETTER".
      emitCloudDictError(`${widgetId}_${kind}`, text)
      WidgetValidator.log({ type: 'error', message: text, widgetId })
    },
  })
}

async function ask(request: SignedRequest): Promise<unknown> {
  // tellOfService always throws, so the next line sees only replies that really came.
  const reply = await sendDictRequest(1, request).catch(tellOfService)
  if (reply.code === 200) return reply.data
  // For a full dictionary only the message is replaced; the code and the other fields of the reply
  // stay.
  throw codedError(isDictFull(reply, request) ? { ...reply, msg: '容量已达上限' } : reply)
}

/** An error status may come with a text of the service. */
function tellOfService(failure: unknown): never {
  const { response, message } = failure as {
    response?: { status: number; data?: { msg?: string } }
    message: string
  }
  // Without a response there is no text of the service to use, so the error goes on unchanged.
  if (!response) throw failure
  // An empty text of the service also gives way to the error's own message. The HTTP status serves
  // as the code.
  throw codedError({ msg: response.data?.msg || message, code: response.status })
}

/**
 * The placeholder is tested first so that an unchosen key gets its own message.
 */
function checkKey(key: unknown): string {
  if (key === DROPDOWN_PLACEHOLDER_OPTION_VALUE) throw new Error('未选择key')
  if (!isNumberOrText(key)) throw new Error(NOT_A_TEXT)
  return toText(key)
}

/**
 * Null has the type "object", so it is stored as JSON like lists and dictionaries. The length
 * limit then applies to the JSON text.
 */
function checkValue(value: unknown): string {
  if (value === undefined) throw new Error(NOT_A_TEXT)
  return typeof value === 'object' ? toJsonText(value) : toText(value)
}
