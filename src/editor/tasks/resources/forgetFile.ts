import { DropdownFieldKind } from '#editor/blocklang/references/fieldTable.ts'
import { clearFieldReferences } from '#editor/blocklang/references/refreshers.ts'
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import {
  setProjectModified,
  updateEditArea,
  updatePreviewArea,
  updateResourceLibraryArea,
} from '#editor/store/actions/creators.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'

const FIELD_KINDS = {
  imageFileList: DropdownFieldKind.IMAGE_LIBRARY,
  soundFileList: DropdownFieldKind.SOUND_LIBRARY,
  iconFileList: DropdownFieldKind.ICON_LIBRARY,
}

/** When a file has left its list: all that has shown it is drawn anew, and blocks ask for another one. */
export function forgetFile(list: keyof typeof FIELD_KINDS, id: string, isEmitOT = true): void {
  dispatchEditorAction(updateEditArea())
  dispatchEditorAction(updatePreviewArea())
  dispatchEditorAction(updateResourceLibraryArea())
  dispatchEditorAction(setProjectModified(true))
  if (!isEmitOT) return
  oTHelper[list]?.clientOp.remove(id)
  clearFieldReferences(FIELD_KINDS[list], id)
}
