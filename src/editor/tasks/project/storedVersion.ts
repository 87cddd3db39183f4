// Several windows and computers may have the same work open: the later save would drop what the other one
// has saved.
import { editorStore } from '#editor/store/editorStore.ts'
import { selectOtCollWorkId } from '#editor/store/selectors.ts'
import { loadWork, ProjectSaveError, toSaveFailure } from '#editor/tasks/backend/works.ts'

const WORK_DELETED = 40500103

/** All files of each work that this window has opened or written: the answer to a save may get lost. */
const ownFiles = new Map<string, Set<string>>()

export const noteOwnFile = (workId: string, kzbUrl: string): void =>
  void ownFiles.set(workId, new Set(ownFiles.get(workId)).add(kzbUrl))

/** For who knows that there may be another version, and wants to replace it. */
export const forgetOwnFiles = (workId: string): void => void ownFiles.delete(workId)

interface StoredVersion {
  /** Of the only version that the next save may replace. */
  kzbUrl?: string
}

/** Gives nothing when the service has lost the work. Fails when it holds a version that isn't this window's. */
export async function checkStoredVersion(workId: string): Promise<StoredVersion | undefined> {
  const { code, data } = await loadWork(workId).catch((failure: unknown) => {
    throw toSaveFailure(failure)
  })
  if (code === WORK_DELETED) return undefined
  if (!data || selectOtCollWorkId(editorStore.getState())) return {}
  // People who open the work get the document of those who edit it together, not the file.
  if (data.is_shared) throw new Error(ProjectSaveError.SHARED_WORK)
  // Not every page tells which file it has opened.
  const isOwn = ownFiles.get(workId)?.has(data.kzb_url) ?? true
  if (!isOwn) throw new Error(ProjectSaveError.OTHER_VERSION)
  return { kzbUrl: data.kzb_url }
}
