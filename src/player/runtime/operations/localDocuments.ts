// Small documents that stay on the phone from one run of the app to the next. Each belongs to a storage
// widget, whose id is the document's; the widget's fields are what the document begins with.
import {
  hasRoomFor,
  listStoredKeys,
  readStoredText,
  removeStoredTexts,
  writeStoredText,
  writeStoredTexts,
} from '#base/storage.ts'
import { isDataImageUrl } from '#base/urls.ts'
import { toText } from '#base/values.ts'
import { WidgetValidator } from '#player/core/widgetValidator.ts'
import { getWidgetById } from '#work/editorWidgetMap.ts'
import {
  createDocumentItem,
  generateDocumentName,
  getLocalDocumentObject,
  type LocalDocumentItem,
} from '#work/localDocuments.ts'
import type { WidgetRecord } from '#work/records.ts'
import { DEFAULT_PROJECT_ID } from '#work/widgetTypes.ts'

import { checkText } from '../argumentChecks.ts'
import { dropWaitingWrites, uploadForKey } from '../pictureWrites.ts'
import { NOT_STORED, tellNotStored } from '../storageNotice.ts'
import { isLocalImage } from '../uploadLocalImage.ts'
import { showData } from '../watchedData.ts'

export {
  clearLocalDocuments,
  generateDocumentName,
  getLocalDocumentObject,
} from '#work/localDocuments.ts'

const STORAGE_TYPES = ['LOCAL_STORAGE_WIDGET', 'NEW_LOCAL_STORAGE_WIDGET']
const DATA_TAB = 'NEW_LOCAL_STORAGE_WIDGET'

/** Pictures leave room for so many characters of all else that apps store. */
const RESERVED = 500_000

/** The name of a mark that older versions left on phones. Nobody writes it any more. */
export const generateInitializedFlag = (appId: string): string => `@__INITIALIZED__${appId}`

export const getLocalDocumentByWidgetMap = (
  widgetMap: Record<string, WidgetRecord>,
): Record<string, LocalDocumentItem[]> =>
  Object.fromEntries(
    Object.entries(widgetMap)
      .filter(([, { type }]) => STORAGE_TYPES.includes(type))
      .map(([id, widget]) => [id, fieldsOf(widget).filter(({ key }) => key)]),
  )

/** Writes the documents that the phone doesn't have yet. Those it has keep what the program stored. */
export function initializeLocalStorage(
  appId: string,
  widgetMap: Record<string, WidgetRecord>,
): void {
  const missing = Object.entries(getLocalDocumentByWidgetMap(widgetMap))
    .filter(([id]) => !getLocalDocumentObject(appId, id))
    .map(([id, fields]) => [generateDocumentName(appId, id), JSON.stringify(fields)] as const)
  if (!writeStoredTexts(missing)) {
    console.error('local documents will not outlive this run: the phone has no room for them')
  }
}

export function getLocalDocumentFieldItem(
  appId: string,
  documentId: string,
  key: unknown,
): unknown {
  const items = getLocalDocumentObject(appId, documentId)
  if (!items) return ''
  const item = findItem(items, key)
  if (item) return item.value
  tellMissingKey(key)
  const place = ['appId:', appId, 'docId:', documentId, 'key:', key, 'document:', items]
  console.error('getLocalDocumentFieldItem error.', ...place)
  return ''
}

/** A picture that only this phone has is uploaded first, and its public address stored. */
export async function setLocalDocumentFieldItem(
  appId: string,
  documentId: string,
  key: unknown,
  value: unknown,
): Promise<void> {
  const widgetId = documentId
  if (!checkText(key, { messageId: 'localStorageInvalidKeyType', widgetId })) return
  const name = toText(key)
  const values = { key: name }
  if (!checkText(value, { messageId: 'localStorageInvalidValueType', values, widgetId })) return
  if (!getLocalDocumentObject(appId, documentId)) return

  const document = generateDocumentName(appId, documentId)
  dropWaitingWrites(document, name)
  let stored: unknown = value
  if (typeof value === 'string' && isLocalImage(value)) {
    const address = await uploadForKey(document, name, value)
    if (address === undefined) return
    // A picture that couldn't be uploaded may come back as a data URL.
    const isPicture = address !== value && isDataImageUrl(address)
    const hasRoom = !isPicture || checkStored(documentId, hasRoomFor(address.length + RESERVED))
    stored = hasRoom ? address : value
  }

  // Read again: others may have changed the document during the upload.
  const items = getLocalDocumentObject(appId, documentId)
  if (!items) return
  const item = findItem(items, name)
  if (item) item.value = stored
  else items.push(createDocumentItem(name, stored))
  if (!saveDocument(appId, documentId, items)) return
  showData(DATA_TAB, documentId, getLocalDocumentObject(appId, documentId) ?? '')
}

export function removeLocalDocumentFieldItem(
  appId: string,
  documentId: string,
  key: unknown,
): void {
  const items = getLocalDocumentObject(appId, documentId)
  const item = items && findItem(items, key)
  if (!item) tellMissingKey(key)
  if (!items) return
  dropWaitingWrites(generateDocumentName(appId, documentId), toText(key))
  const remaining = items.filter((one) => one !== item)
  if (saveDocument(appId, documentId, remaining)) showData('', documentId, remaining)
}

export const getLocalDocumentAllFieldKeys = (appId: string, documentId: string): string[] =>
  (getLocalDocumentObject(appId, documentId) ?? []).map(({ key }) => key)

export const getLocalDocumentFieldKeyCount = (appId: string, documentId: string): number =>
  getLocalDocumentAllFieldKeys(appId, documentId).length

export const checkIfDocumentFieldKeyExists = (
  appId: string,
  documentId: string,
  key: unknown,
): boolean => Boolean(findItem(getLocalDocumentObject(appId, documentId) ?? [], key))

/** The document stays, without items. */
export function clearLocalDocumentAllFieldItems(appId: string, documentId: string): void {
  const name = generateDocumentName(appId, documentId)
  if (readStoredText(name) === undefined) return
  dropWaitingWrites(name)
  const text = '[]'
  if (writeStoredText(name, text)) showData(DATA_TAB, documentId, text)
}

export const unsetLocalStorage = (appId: string): void =>
  removeStoredTexts([
    ...listStoredKeys().filter((key) => key.startsWith(generateDocumentName(appId, ''))),
    generateInitializedFlag(appId),
  ])

/** For the editor, which passes the id of its project: gives a document its first fields again. */
export function resetLocalStorage(widgetId: string, projectId = DEFAULT_PROJECT_ID): void {
  const widget = getWidgetById(widgetId)
  if (!widget) return
  const name = generateDocumentName(projectId, widgetId)
  if (readStoredText(name) !== undefined) writeStoredText(name, JSON.stringify(fieldsOf(widget)))
  showData(DATA_TAB, widgetId, fieldsOf(widget))
}

const saveDocument = (appId: string, documentId: string, items: LocalDocumentItem[]): boolean =>
  checkStored(
    documentId,
    writeStoredText(generateDocumentName(appId, documentId), JSON.stringify(items)),
  )

function checkStored(widgetId: string, isStored: boolean): boolean {
  if (!isStored) tellNotStored()
  return WidgetValidator.condition(isStored, { type: 'error', message: NOT_STORED, widgetId })
}

const fieldsOf = ({ attributes }: WidgetRecord) =>
  (attributes.fields as LocalDocumentItem[] | undefined) ?? []

/** The number 5 and the text "5" are one key; nothing and null are none. */
const findItem = (items: LocalDocumentItem[], key: unknown) =>
  key === undefined || key === null ? undefined : items.find((item) => item.key === toText(key))

const tellMissingKey = (key: unknown) =>
  WidgetValidator.log({ type: 'error', messageId: 'keyNotExists', values: { key: toText(key) } })
