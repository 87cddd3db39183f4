// Small documents in the cloud: keys, each with a number or a text. A document's id is that of its widget.
import { toText } from '#base/values.ts'
import type { CloudDocAction, PromiseAction } from '#player/core/cloudDictTasks.ts'
import { emits, registersFor } from '#player/core/eventPairs.ts'
import { postDataWatch } from '#player/core/hostMessages.ts'
import { getStore } from '#player/core/store.ts'
import {
  clearCloudDocAllFieldValue,
  deleteCloudDocFieldValue,
  getCloudDocAllFieldValue,
  getCloudDocFieldValue,
  setCloudDocFieldValue,
} from '#player/core/storeActions.ts'
import { UNEXPLAINED } from '#services/cloudReplies.ts'

import { checkText } from '../argumentChecks.ts'
import { dropWaitingWrites, uploadForKey } from '../pictureWrites.ts'
import { isLocalImage } from '../uploadLocalImage.ts'

/**
 * Reads and changes the keys of cloud documents through actions of the store. Reads go through
 * read and changes through change, and both wait in dispatchAndWait, which adds resolve and reject
 * to the action. When an action fails, the caller's promise still resolves: CLOUD_DOCUMENT_ERROR
 * is emitted, and a read gives the fallback. Setting, removing and clearing call dropWaitingWrites
 * before they dispatch their own action.
 */
export const argsOnCloudDocumentError = registersFor('CLOUD_DOCUMENT_ERROR')
export const emitOnCloudDocumentError = emits<[failure: unknown, fallback: unknown]>(
  'CLOUD_DOCUMENT_ERROR',
  2,
)

/** The empty text when there is no such key. */
export const getCloudDocumentFieldItem = (
  documentId: string,
  key: string,
  fallback: unknown,
): Promise<unknown> =>
  read(documentId, fallback, getCloudDocFieldValue(documentId, key, true), (entry) => {
    // The service gives the value behind two others.
    if (lengthOf(entry)) return (entry as unknown[])[2]
    // An empty list gives the empty text. An object without a length gives the fallback with no
    // error event, while null makes lengthOf throw, so read emits the event as well.
    return lengthOf(entry) === 0 ? '' : fallback
  })

/** A picture that only this phone has is uploaded first, and its public address stored. */
export async function setCloudDocumentFieldItem(
  documentId: string,
  key: string,
  value: unknown,
  fallback: unknown,
): Promise<void> {
  // This check comes first, so a refused value leaves the waiting writes of the key alone.
  if (!checkText(value, { messageId: 'cloudStorageInvalidValueType', values: { key } })) return
  // Must stay ahead of uploadForKey: later, it could drop the write that this very call has
  // started.
  dropWaitingWrites(documentId, toText(key))
  let stored = value
  if (typeof value === 'string' && isLocalImage(value)) {
    const uploaded = await uploadForKey(documentId, toText(key), value)
    // Without an address the call ends quietly: nothing is stored and no change is announced.
    if (uploaded === undefined) return
    stored = uploaded
  }
  // The type is taken after the swap, so it describes what is stored and not what was passed in.
  const action = setCloudDocFieldValue(documentId, key, stored, typeof stored)
  await change(documentId, fallback, action)
}

export function removeCloudDocumentFieldItem(
  documentId: string,
  key: string,
  fallback: unknown,
): Promise<void> {
  // Dropped before the deletion, as a picture still waiting could otherwise be written under the
  // key again.
  dropWaitingWrites(documentId, toText(key))
  return change(documentId, fallback, deleteCloudDocFieldValue(documentId, key, ''))
}

export function clearCloudDocumentAllFieldItems(
  documentId: string,
  fallback: unknown,
): Promise<void> {
  dropWaitingWrites(documentId)
  return change(documentId, fallback, clearCloudDocAllFieldValue(documentId))
}

export const getCloudDocumentAllFieldKeys = (
  documentId: string,
  fallback: unknown,
): Promise<unknown> =>
  read(documentId, fallback, getCloudDocAllFieldValue(documentId), (keys) => keys)

/**
 * An empty document gives 0; a missing result makes lengthOf throw and so gives the fallback.
 */
export const getCloudDocumentFieldKeyCount = (
  documentId: string,
  fallback: unknown,
): Promise<unknown> => read(documentId, fallback, getCloudDocAllFieldValue(documentId), lengthOf)

/**
 * False means that an empty entry came back. A missing result says nothing about the key, so it
 * gives the fallback.
 */
export const checkIfCloudDocumentFieldKeyExists = (
  documentId: string,
  key: string,
  fallback: unknown,
): Promise<unknown> =>
  read(documentId, fallback, getCloudDocFieldValue(documentId, key, false), (entry) =>
    Boolean(lengthOf(entry)),
  )

/** Gives the fallback when the request fails, or when `take` does. */
async function read(
  documentId: string,
  fallback: unknown,
  action: CloudDocAction,
  take: (result: unknown) => unknown,
): Promise<unknown> {
  try {
    return take(await dispatchAndWait(action))
  } catch (failure) {
    emitOnCloudDocumentError(documentId, (failure as Error).message, fallback)
    return fallback
  }
}

/**
 * Resolves after a failure too, so callers learn of it only by the event. The return in the catch
 * keeps the data watch message for changes that succeeded.
 */
async function change(documentId: string, fallback: unknown, action: CloudDocAction) {
  try {
    await dispatchAndWait(action)
  } catch (failure) {
    return emitOnCloudDocumentError(documentId, (failure as Error).message, fallback)
  }
  postDataWatch('', 'cloud', documentId, '')
}

/** The store's task settles the action. */
const dispatchAndWait = (action: CloudDocAction): Promise<unknown> =>
  new Promise((resolve, reject) => {
    // Works on a copy, so the caller's action stays as it was. If neither function is called, the
    // promise stays pending.
    const promiseAction: PromiseAction = {
      ...action,
      resolve,
      // The text is wrapped because read and change take the message of an Error.
      reject: (text) => reject(new Error(text)),
    }
    getStore().dispatch(promiseAction)
  })

/**
 * Gives undefined for a value that has no length, and throws only for null and undefined.
 */
function lengthOf(result: unknown): unknown {
  if (result === undefined || result === null) throw new Error(UNEXPLAINED)
  return (result as { length?: unknown }).length
}
