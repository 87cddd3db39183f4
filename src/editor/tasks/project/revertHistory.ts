import type { Doc } from 'ot-json1'

import { withMendedBlocks } from '#editor/coedit/blocks/screenBlocks.ts'
import { coEditSession } from '#editor/coedit/session.ts'
import { isSavedProjectId } from '#editor/project/isSavedProjectId.ts'
import {
  countProjectChanges,
  inProjectTurn,
  isProjectSaved,
  noteProjectChange,
} from '#editor/project/projectTurns.ts'
import {
  asyncCheckWidgetDataSourcesValid,
  asyncInitialCloudDbData,
  asyncInitialCloudDbWidget,
  asyncInitialCloudSpaceData,
  setHistoryArchiveId,
  setProjectLastSavedTime,
  setProjectModified,
  showCommonToastInfo,
  showHistoryDialog,
} from '#editor/store/actions/creators.ts'
import type { ProjectTasks } from '#editor/store/actions/taskActions.ts'
import { removeDataWatchCache } from '#editor/store/dataWatch/watchedEntries.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { getEditorMessage } from '#editor/store/getEditorMessage.ts'
import { selectOtCollWorkId, selectProjectId } from '#editor/store/selectors.ts'
import { getWorkArchive } from '#editor/tasks/backend/works.ts'

import { loadProjectJson } from './loadProjectJson.ts'
import { saveForTask } from './saveProject.ts'
import { noteOwnFile } from './storedVersion.ts'

/** What `countProjectChanges` gave when the last earlier version had come: nobody needs that one twice. */
let changesAtReturn = 0

/** Puts an earlier version of the open work into the editor. */
export async function revertHistoryVersion({
  archiveId,
}: ProjectTasks['ASYNC_REVERT_HISTORY_VERSION']): Promise<void> {
  dispatchEditorAction(setHistoryArchiveId(''))
  if (!archiveId) return
  const getWorkId = () => selectProjectId(editorStore.getState())
  const workId = getWorkId()
  const { content, kzbUrl } = await getWorkArchive(archiveId)
  // A new actor, for instance, doesn't make the project count as modified.
  const isKept = isProjectSaved() || countProjectChanges() === changesAtReturn
  const isOpen = getWorkId() === workId && isSavedProjectId(workId)
  // Otherwise what friends have built while the version was on its way would be in no version.
  if (content && isOpen && !isKept) await saveForTask(true)
  await inProjectTurn(async () => {
    // Another work is open by now: the next save would write this version over it.
    if (getWorkId() !== workId) return
    if (content) {
      await putIntoEditor(content)
      // Another window may have saved it.
      noteOwnFile(workId, kzbUrl)
    }
    removeDataWatchCache()
  })
}

async function putIntoEditor(content: unknown): Promise<void> {
  const isShared = Boolean(selectOtCollWorkId(editorStore.getState()))
  // The service keeps versions that people were still building together.
  await loadProjectJson(isShared ? withMendedBlocks(content as Doc) : content)
  dispatchEditorAction(asyncInitialCloudDbData())
  dispatchEditorAction(asyncInitialCloudDbWidget())
  dispatchEditorAction(asyncInitialCloudSpaceData())
  dispatchEditorAction(setProjectLastSavedTime(undefined))
  dispatchEditorAction(setProjectModified(false))
  // The service still has the newer version.
  noteProjectChange()
  changesAtReturn = countProjectChanges()
  dispatchEditorAction(showHistoryDialog(false))
  const message = getEditorMessage('History.revertSuccess')
  dispatchEditorAction(showCommonToastInfo({ message, type: 'success' }))
  if (isShared) await coEditSession.client?.forceSetDoc()
  // The version may use data that nobody has fetched since, or that are gone.
  dispatchEditorAction(asyncCheckWidgetDataSourcesValid(true))
}
