// Several windows and computers may have the same work open: the later save would drop what the other one
// has saved.
import { updateProjectKzbUrl } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { selectOtCollWorkId } from '#editor/store/selectors.ts'
import { loadWork, ProjectSaveError, toSaveFailure } from '#editor/tasks/backend/works.ts'

const WORK_DELETED = 40500103

/** What this window has opened or written. The answer to a save may get lost, so older ones count, too. */
const ownFiles = new Set<string>()

/** The open project is the one that lies there. */
export function noteProjectFile(kzbUrl: string): void {
  ownFiles.add(kzbUrl)
  dispatchEditorAction(updateProjectKzbUrl(kzbUrl))
}

/** Whether the service still has the work. Fails when it holds a version that isn't this window's. */
export async function checkStoredVersion(workId: string): Promise<boolean> {
  const { code, data } = await loadWork(workId).catch((failure: unknown) => {
    throw toSaveFailure(failure)
  })
  if (code === WORK_DELETED) return false
  if (!data || selectOtCollWorkId(editorStore.getState())) return true
  // Whoever opens it gets the document of those who edit it together, not the file.
  if (data.is_shared) throw new Error(ProjectSaveError.SHARED_WORK)
  if (!ownFiles.has(data.kzb_url)) throw new Error(ProjectSaveError.OTHER_VERSION)
  return true
}
