import { renameFieldReferences } from '#editor/blocklang/references/refreshers.ts'
import {
  setPrimitiveVariableName,
  updateDataWatchVariableProperty,
} from '#editor/store/actions/creators.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'
import type { VariableScope } from '#editor/store/enumerations.ts'

/** The data watch and the blocks call the variable so, too. */
export function applyPrimitiveVariableName(
  variableType: VariableScope,
  id: string,
  name: string,
  screenId?: string,
): void {
  dispatchEditorAction(setPrimitiveVariableName(variableType, id, name, screenId))
  dispatchEditorAction(updateDataWatchVariableProperty(id, 'name', name))
  renameFieldReferences('PRIMITIVE', id, name)
}
