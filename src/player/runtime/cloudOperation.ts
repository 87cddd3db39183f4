// The frame of all operations on cloud dictionaries and tables: the program passes one function for the
// result and one for the failure.
import { readCloudFailure, UNEXPLAINED } from '#services/cloudReplies.ts'

import { isSignal } from './signals.ts'

export const NOT_A_TEXT = '嵌入积木的返回值不是字符串类型'

/** Either may be missing. */
export type ResultHandler = ((...results: any[]) => unknown) | undefined

interface ToldFailure {
  text: string
  code?: number | string
  /** The cloud did as asked, and the program's own function failed. */
  isOfHandler: boolean
}

interface CloudOperation {
  /** Gives the values for `onSuccess`. */
  body: () => Promise<unknown[] | void>
  onSuccess: ResultHandler
  onFailure: ResultHandler
  /** Texts that stand for a lost network. */
  networkTexts: RegExp
  /** Log and events, in the order that programs rely on; `onFailure` comes after them. */
  tell: (failure: ToldFailure) => void
}

/** Gives what the program's function gives. */
export async function runCloudOperation(operation: CloudOperation): Promise<unknown> {
  const { body, onSuccess, onFailure, networkTexts, tell } = operation
  let isDone = false
  try {
    const results = await body()
    isDone = true
    return await onSuccess?.(...(results ?? []))
  } catch (failure) {
    if (isSignal(failure)) throw failure
    const ownText = (failure as Partial<Error> | undefined)?.message
    const { msg, code } = (!isDone && readCloudFailure(failure)) || { msg: ownText }
    const text = networkTexts.test(msg ?? '') ? '网络异常' : msg || UNEXPLAINED
    tell({ text, code, isOfHandler: isDone })
    return await onFailure?.(text)
  }
}
