// The id of a picture is its file name. All that shows the picture follows when that changes.
import type { I } from '#blocks/tamber.ts'
import { getBlockById, replaceFieldValues } from '#editor/blocklang/workspaces/blockQueries.ts'
import {
  replaceInShadow,
  replaceReturningFieldValues,
} from '#editor/blocklang/workspaces/returningFields.ts'
import { getCurrentScreenId } from '#editor/blocklang/workspaces/shownScreen.ts'
import { replaceStoredFieldValues } from '#editor/blocklang/workspaces/storedBlocks.ts'
import { readShared, send, setOp } from '#editor/coedit/areas/sharedValues.ts'
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import { coEditSession } from '#editor/coedit/session.ts'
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

type Request = ResourceTasks['ASYNC_CHANGE_IMAGE_FILE_ID']

/**
 * Co-editors get the new name and all that shows the picture in one operation. After the name alone their editors
 * would change what shows it themselves, and so undo what is chosen there next. Without the name they would take the
 * picture for another one to which they have just given the same name.
 */
export const renameImage = (request: Request): void =>
  coEditSession.together(() => renameWithReferences(request))

function renameWithReferences({ oldId, newId, isEmitOT = true }: Request): void {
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
  // Only now: until here the old ids tell which pictures belong to the group.
  const members = renameImageGroup(oldId, newId)
  dispatchEditorAction(updateEditArea())
  dispatchEditorAction(updateResourceLibraryArea())
  const newIds = new Map([[oldId, newId], ...members])
  replaceReturningFieldValues(FIELD, newIds)
  if (!isEmitOT) return
  dispatchEditorAction(setProjectModified(true))
  oTHelper.imageFileList?.clientOp.replaceImageFileIds(newIds)
  renameInBlocks(newIds)
}

const FIELD = 'IMAGE_FILE_ID'

function renameInBlocks(newIds: ReadonlyMap<string, string>): void {
  const field = ['image_file_list_dropdown', FIELD] as const
  replaceFieldValues(...field, newIds)
  for (const { id } of selectProjectScreens(editorStore.getState())) {
    const changed = replaceStoredFieldValues(id, ...field, newIds)
    const isShown = id === getCurrentScreenId()
    // Blocks on the page tell of themselves.
    const isOnPage = (blockId: string) => isShown && getBlockById(blockId)
    tellCoEditors(
      id,
      [...changed].filter(([blockId]) => !isOnPage(blockId)),
      newIds,
    )
  }
}

function tellCoEditors(
  screenId: string,
  changed: readonly [string, string][],
  newIds: ReadonlyMap<string, string>,
): void {
  const blocks = ['tamber', screenId, 'workspaceJson', 'blocks']
  const known = changed.filter(([id]) => readShared([...blocks, id, 'fields', FIELD]) !== undefined)
  const stored = readShared<Record<string, Partial<I.BlockJson> | null>>(blocks) ?? {}
  // No event tells of the shadows that other blocks cover.
  const covered = Object.entries(stored).flatMap(([id, block]) =>
    Object.entries(block?.shadows ?? {}).map(([name, text]) =>
      setOp([...blocks, id, 'shadows', name], replaceInShadow(text, FIELD, newIds)),
    ),
  )
  send(...known.map(([id, newId]) => setOp([...blocks, id, 'fields', FIELD], newId)), ...covered)
}
