// The id of a picture is its file name. All that shows the picture follows when that changes.
import { workspaceManager } from '#editor/blocklang/workspaces/workspaceManager.ts'
import { readShared, send, setOp } from '#editor/coedit/areas/sharedValues.ts'
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import {
  asyncUpdateProjectScreenCommonAttribute,
  asyncUpdateProjectWidgetCommonAttribute,
  setProjectModified,
  updateEditArea,
  updateResourceLibraryArea,
} from '#editor/store/actions/creators.ts'
import type { ResourceTasks } from '#editor/store/actions/taskActions.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { selectProjectScreens } from '#editor/store/selectors.ts'
import {
  renameImageFile,
  renameImageGroup,
  renameImageReference,
  renameImageReferences,
} from '#editor/store/widgets/imageFiles.ts'

export function renameImage({
  oldId,
  newId,
  isEmitOT = true,
}: ResourceTasks['ASYNC_CHANGE_IMAGE_FILE_ID']): void {
  renameImageFile(oldId, newId)
  // A co-editor who has renamed it may not know of all that shows it.
  for (const { widgetId, key, value } of renameImageReferences(oldId, newId)) {
    dispatchEditorAction(
      asyncUpdateProjectWidgetCommonAttribute(widgetId, key, value, false, false),
    )
  }
  for (const { id, backgroundImage } of selectProjectScreens(editorStore.getState())) {
    const renamed = renameImageReference(oldId, newId, backgroundImage)
    if (renamed === backgroundImage) continue
    dispatchEditorAction(asyncUpdateProjectScreenCommonAttribute(id, 'backgroundImage', renamed))
  }
  // Only now: until here the old ids tell who belongs to the group.
  const members = renameImageGroup(oldId, newId)
  dispatchEditorAction(updateEditArea())
  dispatchEditorAction(updateResourceLibraryArea())
  const renamed = [[oldId, newId] as const, ...members]
  for (const [from, to] of renamed) workspaceManager.replaceReturningFieldValue(FIELD, from, to)
  if (!isEmitOT) return
  dispatchEditorAction(setProjectModified(true))
  for (const [from, to] of renamed) {
    oTHelper.imageFileList?.clientOp.replaceImageFileId(from, to)
    renameInBlocks(from, to)
  }
}

const FIELD = 'IMAGE_FILE_ID'

function renameInBlocks(oldId: string, newId: string): void {
  const field = ['image_file_list_dropdown', FIELD] as const
  workspaceManager.replaceFieldValue(...field, oldId, newId)
  for (const { id } of selectProjectScreens(editorStore.getState())) {
    const blockIds = workspaceManager.replaceStoredFieldValue(id, ...field, oldId, newId)
    if (!blockIds.length) continue
    const isShown = id === workspaceManager.getCurrentScreenId()
    // Blocks on the page tell of themselves.
    const isOnPage = (blockId: string) => isShown && workspaceManager.getBlockById(blockId)
    tellCoEditors(
      id,
      blockIds.filter((blockId) => !isOnPage(blockId)),
      newId,
    )
  }
}

function tellCoEditors(screenId: string, blockIds: readonly string[], newId: string): void {
  const paths = blockIds
    .map((id) => ['tamber', screenId, 'workspaceJson', 'blocks', id, 'fields', FIELD])
    .filter((path) => readShared(path) !== undefined)
  send(...paths.map((path) => setOp(path, newId)))
}
