import { editorStore } from '#editor/store/editorStore.ts'
import { selectProjectId } from '#editor/store/selectors.ts'
import { DEFAULT_PROJECT_ID } from '#work/widgetTypes.ts'

/** Works that the service keeps have ids of its own: only these may be sent to it. */
export const isSavedProjectId = (projectId: string): boolean =>
  !projectId.startsWith(DEFAULT_PROJECT_ID)

/** The open project's id, if the service keeps it. */
export function getSavedWorkId(): string | undefined {
  const id = selectProjectId(editorStore.getState())
  return isSavedProjectId(id) ? id : undefined
}
