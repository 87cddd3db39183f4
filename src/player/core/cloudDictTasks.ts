// Serves what programs ask of cloud documents.
import { isEditorPlayer } from '#base/platform.ts'
import {
  clearDict,
  isDictFull,
  listDictKeys,
  readDictValue,
  removeDictKey,
  sendDictRequest,
  setDictValue,
} from '#services/cloudDictRequests.ts'
import { UNEXPLAINED } from '#services/cloudReplies.ts'
import type { SignedRequest } from '#services/signedRequests.ts'

import type { PlayerAction } from './storeActions.ts'
import { WidgetValidator, type RuntimeLogInput } from './widgetValidator.ts'

export type CloudDocAction = Extract<PlayerAction, { type: `ASYNC_${string}` }>

/** Its task calls one of the two functions, once. */
export type PromiseAction = CloudDocAction & {
  resolve: (result: unknown) => void
  reject: (text: string) => void
}

const TYPES: CloudDocAction['type'][] = [
  'ASYNC_SET_CLOUD_DOC_FIELD_VALUE',
  'ASYNC_DELETE_CLOUD_DOC_FIELD_VALUE',
  'ASYNC_CLEAR_CLOUD_DOC_ALL_FIELD_VALUE',
  'ASYNC_GET_CLOUD_DOC_FIELD_VALUE',
  'ASYNC_GET_CLOUD_DOC_ALL_FIELD_VALUE',
]

export const cloudDictTasks = new Map(TYPES.map((type) => [type, serve]))

async function serve(action: PromiseAction): Promise<void> {
  try {
    action.resolve(await answer(taskOf(action)))
  } catch (failure) {
    action.reject((failure as Error).message)
  }
}

interface Task {
  request: SignedRequest
  /** The member of a good reply that the program gets. */
  gives: 'data' | 'success'
  /** What the log says when the service refuses, and when it can't be asked. */
  whenRefused?: RuntimeLogInput
  whenUnreached: RuntimeLogInput
  /** What the program hears when the service can't be asked. */
  unreachedText?: string
  /** Whether "there is no such key" is an answer, too. */
  mayMissKey?: boolean
}

const MISSING_KEY = 40400912
const UNREACHED = '网络错误'
const CHANGE_UNREACHED = '与服务器通讯出现错误时，通讯网络问题'

async function answer(task: Task): Promise<unknown> {
  const reply = await sendDictRequest(isEditorPlayer() ? 0 : 1, task.request).catch(() => {
    log(task.whenUnreached)
    throw new Error(task.unreachedText ?? UNREACHED)
  })
  if (reply.code === 200) return reply[task.gives]
  const text = reply.msg || UNEXPLAINED
  if (task.whenRefused) log(isDictFull(reply, task.request) ? { message: text } : task.whenRefused)
  if (reply.code === MISSING_KEY && task.mayMissKey) return []
  throw new Error(text)
}

function taskOf(action: CloudDocAction): Task {
  switch (action.type) {
    case 'ASYNC_SET_CLOUD_DOC_FIELD_VALUE': {
      const { documentId, key, value, fieldType } = action.payload
      return {
        request: setDictValue(documentId, key, fieldType, value),
        gives: 'success',
        whenRefused: { messageId: 'keyNotExists', values: { key } },
        whenUnreached: { messageId: 'notNetwork', values: { type: '添加或者更新', key } },
        unreachedText: CHANGE_UNREACHED,
      }
    }
    case 'ASYNC_DELETE_CLOUD_DOC_FIELD_VALUE': {
      const { documentId, key, id } = action.payload
      return {
        request: removeDictKey(documentId, key, id),
        gives: 'success',
        whenRefused: { messageId: 'keyNotExists', values: { key } },
        whenUnreached: { messageId: 'deleteNotNetwork', values: { type: '删除', key } },
        unreachedText: CHANGE_UNREACHED,
      }
    }
    case 'ASYNC_CLEAR_CLOUD_DOC_ALL_FIELD_VALUE':
      return {
        request: clearDict(action.payload.documentId),
        gives: 'success',
        whenRefused: { message: '无法清空所有键值对' },
        whenUnreached: { message: '网络通讯异常，无法清空所有键值对' },
      }
    case 'ASYNC_GET_CLOUD_DOC_FIELD_VALUE': {
      const { documentId, key, isConsole } = action.payload
      return {
        request: readDictValue(documentId, key),
        gives: 'data',
        whenRefused: isConsole ? { messageId: 'keyNotExists', values: { key } } : undefined,
        whenUnreached: { messageId: 'notNetwork', values: { type: '获取', key } },
        mayMissKey: true,
      }
    }
    case 'ASYNC_GET_CLOUD_DOC_ALL_FIELD_VALUE': {
      const message = '网络通讯异常，无法获取所有键或者键值对个数'
      return {
        request: listDictKeys(action.payload.documentId),
        gives: 'data',
        whenRefused: { message },
        whenUnreached: { message },
      }
    }
  }
}

const log = (input: RuntimeLogInput) => WidgetValidator.log({ type: 'error', ...input })
