// Where documents of storage widgets lie on the device: each under its app's id and its own.
import { generateId } from '#base/ids.ts'
import {
  readStoredText,
  removeStoredText,
  removeStoredTexts,
  writeStoredText,
} from '#base/storage.ts'

export interface LocalDocumentItem {
  id: string
  key: string
  value: unknown
  type: string
}

export const generateDocumentName = (appId: string, documentId: string): string =>
  `@${appId}_${documentId}`

export const createDocumentItem = (key: string, value: unknown): LocalDocumentItem => ({
  id: generateId('DOC_KEY'),
  key,
  value,
  type: 'string',
})

/** Brings documents of the oldest form, an object of keys and values, to the present one. */
export function getLocalDocumentObject(
  appId: string,
  documentId: string,
): LocalDocumentItem[] | undefined {
  const name = generateDocumentName(appId, documentId)
  const text = readStoredText(name)
  if (!text) return undefined
  let content: unknown
  try {
    content = JSON.parse(text)
  } catch {
    removeStoredText(name)
    return undefined
  }
  if (Array.isArray(content)) return content as LocalDocumentItem[]
  if (typeof content !== 'object') return undefined
  const items = Object.entries(content ?? {}).map(([key, value]) => createDocumentItem(key, value))
  writeStoredText(name, JSON.stringify(items))
  return items
}

export const clearLocalDocuments = (appId: string, documentIds: readonly string[]): void =>
  removeStoredTexts(documentIds.map((id) => generateDocumentName(appId, id)))
