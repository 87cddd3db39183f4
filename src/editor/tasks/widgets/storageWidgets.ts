// What storage widgets keep outside their records.
import { listStoredKeys, removeStoredTexts } from '#base/storage.ts'
import { clearFieldReferences } from '#editor/blocklang/references/refreshers.ts'
import { editorStore } from '#editor/store/editorStore.ts'
import { selectProjectId } from '#editor/store/selectors.ts'
import { createCloudStorageDict } from '#editor/tasks/backend/storageDictionaries.ts'
import { getStorageWidgetFields } from '#work/editorWidgetMap.ts'

/** For a widget that goes: blocks that name its keys ask for others, and the preview begins anew. */
export function clearStorageWidgetDocuments(widgetId: string): void {
  for (const { id } of getStorageWidgetFields(widgetId)) clearFieldReferences('DOC_KEYS', id)
  dropProjectDocuments()
}

/** What the preview has stored for older storage widgets. */
export function dropProjectDocuments(): void {
  const projectId = selectProjectId(editorStore.getState())
  removeStoredTexts([
    `@__INITIALIZED__${projectId}`,
    ...listStoredKeys().filter((key) => key.startsWith(`@${projectId}_DOCUMENT`)),
  ])
}

/** Gives the id of the dictionary that the service keeps for the new widget. */
export const createWidgetCloudDict = ({ title = '' }: { title?: string }): Promise<string> =>
  createCloudStorageDict(title)
