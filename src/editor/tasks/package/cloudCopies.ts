// What an app reads in the cloud is a copy of what its author has in the editor.
import { isSavedProjectId } from '#editor/project/isSavedProjectId.ts'
import { showCommonToastInfo } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'
import { getEditorMessage } from '#editor/store/getEditorMessage.ts'
import { migrateCloudStorageDicts } from '#editor/tasks/backend/storageDictionaries.ts'
import { migrateCloudDbs } from '#services/cloudDbAdministration.ts'
import { getCloudDbWidgets, getCloudStorageWidgets } from '#work/editorWidgetMap.ts'

export const getStorageDictIds = (): string[] =>
  getCloudStorageWidgets().map(({ attributes }) => attributes.cloudDbId as string)

/** Nobody waits for it. */
export function publishStorageDicts(dictIds: readonly string[], projectId: string): void {
  const workId = isSavedProjectId(projectId) ? projectId : undefined
  migrateCloudStorageDicts(dictIds, 2, 1, workId).catch(console.error)
}

export const getCloudDbIds = (): string[] =>
  getCloudDbWidgets().map(({ attributes }) => attributes.cloudDbId as string)

/** The user hears of a refusal, and the work goes on its way. */
export async function migrateProjectCloudDbs(databaseIds: readonly string[]): Promise<void> {
  if (!databaseIds.length) return
  const problem = await migrateCloudDbs(databaseIds)
  if (!problem) return
  const message = getEditorMessage(problem)
  dispatchEditorAction(showCommonToastInfo({ type: 'error', duration: 4000, message }))
}
