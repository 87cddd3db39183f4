// What an app reads in the cloud is a copy of what its author has in the editor.
import { isSavedProjectId } from '#editor/project/isSavedProjectId.ts'
import { migrateCloudStorageDicts } from '#editor/tasks/backend/storageDictionaries.ts'
import { getCloudStorageWidgets } from '#work/editorWidgetMap.ts'

export const getStorageDictIds = (): string[] =>
  getCloudStorageWidgets().map(({ attributes }) => attributes.cloudDbId as string)

/** Nobody waits for it. */
export function publishStorageDicts(dictIds: readonly string[], projectId: string): void {
  const workId = isSavedProjectId(projectId) ? projectId : undefined
  migrateCloudStorageDicts(dictIds, 2, 1, workId).catch(console.error)
}

/** The databases aren't copied yet. */
export async function migrateProjectCloudDbs(): Promise<void> {}
