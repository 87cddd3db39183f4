// Variables, lists and dictionaries: three kinds that change in the same steps.
import { toText } from '#base/values.ts'
import {
  clearFieldReferences,
  renameFieldReferences,
} from '#editor/blocklang/references/refreshers.ts'
import type { ChangeVariable } from '#editor/coedit/areas/variables.ts'
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import {
  addArrayVariable,
  addDataWatchVariable,
  addObjectVariable,
  addPrimitiveVariable,
  deleteArrayVariable,
  deleteDataWatchVariable,
  deleteObjectVariable,
  deletePrimitiveVariable,
  setArrayVariableDefaultValue,
  setArrayVariableName,
  setObjectVariableDefaultValue,
  setObjectVariableName,
  setPrimitiveVariableDefaultValue,
  setPrimitiveVariableName,
  setProjectModified,
  updateDataWatchVariableProperty,
} from '#editor/store/actions/creators.ts'
import type { EditorAction } from '#editor/store/actions/editorActions.ts'
import type { NewVariable, VariableProperty } from '#editor/store/actions/taskActions.ts'
import { createDataWatchEntry } from '#editor/store/dataWatch/dataWatch.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import type { VariableScope } from '#editor/store/enumerations.ts'

/** Which one: of those of the whole project, or of one screen. */
interface Place {
  id: string
  screenId?: string
}
type Change<Value> = (
  scope: VariableScope,
  id: string,
  value: Value,
  screenId: string | undefined,
) => EditorAction

interface VariableKind {
  watchType: string
  fieldKind: string
  area: 'primitiveVariables' | 'arrayVariables' | 'objectVariables'
  add: (
    scope: VariableScope,
    id: string,
    name: string,
    defaultValue: unknown,
    screenId: string | undefined,
    index: number | undefined,
  ) => EditorAction
  remove: (scope: VariableScope, id: string, screenId: string | undefined) => EditorAction
  setName: Change<string>
  setDefaultValue: Change<unknown>
  isDefaultValue: (value: unknown) => boolean
  /** With each new default, that the value is the same now. */
  tellsValue: boolean
  tellChange: ChangeVariable
}

function createVariableTasks(kind: VariableKind) {
  return {
    add(scope: VariableScope, variable: Place & NewVariable): void {
      const { id, name, defaultValue, screenId, index, setBlockValue, isEmitOT = true } = variable
      dispatchEditorAction(kind.add(scope, id, name, defaultValue, screenId, index))
      const entry = createDataWatchEntry(
        kind.watchType,
        { id, name, value: defaultValue, defaultValue },
        { isWatching: false, ...(scope === 'SCREEN' && { screenId }) },
      )
      dispatchEditorAction(addDataWatchVariable(entry))
      dispatchEditorAction(setProjectModified(true))
      if (!isEmitOT) return
      const coEditors = oTHelper[kind.area]?.clientOp
      coEditors?.add(scope, screenId, id, name, defaultValue, index ?? 0)
      setBlockValue?.(id)
    },

    update(scope: VariableScope, change: Place & VariableProperty): void {
      const { id, key, value, screenId, isEmitOT = true } = change
      dispatchEditorAction(setProjectModified(true))
      const watch = (property: 'name' | 'value' | 'defaultValue', shown: unknown) =>
        dispatchEditorAction(updateDataWatchVariableProperty(id, property, shown))
      if (key === 'name') {
        const name = toText(value)
        dispatchEditorAction(kind.setName(scope, id, name, screenId))
        watch('name', name)
        renameFieldReferences(kind.fieldKind, id, name)
      }
      if (key === 'defaultValue') {
        if (!kind.isDefaultValue(value)) return
        dispatchEditorAction(kind.setDefaultValue(scope, id, value, screenId))
        watch('defaultValue', value)
        // While the work plays, its own value is shown.
        if (!editorStore.getState().project.playing) watch('value', value)
        // Even when a co-editor has sent the default.
        if (kind.tellsValue) kind.tellChange(scope, screenId, id, 'value', value)
      }
      if (isEmitOT) kind.tellChange(scope, screenId, id, key, value)
    },

    remove(scope: VariableScope, place: Place & { isEmitOT?: boolean }): void {
      const { id, screenId, isEmitOT = true } = place
      dispatchEditorAction(kind.remove(scope, id, screenId))
      dispatchEditorAction(setProjectModified(true))
      clearFieldReferences(kind.fieldKind, id)
      if (isEmitOT) oTHelper[kind.area]?.clientOp.remove(scope, screenId, id)
      dispatchEditorAction(deleteDataWatchVariable(id))
    },
  }
}

export const primitiveTasks = createVariableTasks({
  watchType: 'PRIMITIVE',
  fieldKind: 'PRIMITIVE',
  area: 'primitiveVariables',
  add: addPrimitiveVariable,
  remove: deletePrimitiveVariable,
  setName: setPrimitiveVariableName,
  setDefaultValue: setPrimitiveVariableDefaultValue,
  isDefaultValue: () => true,
  tellsValue: true,
  tellChange: (...change) => oTHelper.primitiveVariables?.clientOp.update(...change),
})

export const arrayTasks = createVariableTasks({
  watchType: 'LIST',
  fieldKind: 'ARRAY',
  area: 'arrayVariables',
  add: addArrayVariable,
  remove: deleteArrayVariable,
  setName: setArrayVariableName,
  setDefaultValue: setArrayVariableDefaultValue,
  isDefaultValue: Array.isArray,
  tellsValue: true,
  tellChange: (...change) => oTHelper.arrayVariables?.clientOp.updateProperty(...change),
})

export const objectTasks = createVariableTasks({
  watchType: 'DICT',
  fieldKind: 'OBJECT',
  area: 'objectVariables',
  add: (scopeType, id, name, defaultValue, screenId, index) =>
    addObjectVariable({ scopeType, id, name, defaultValue, screenId, index }),
  remove: deleteObjectVariable,
  setName: setObjectVariableName,
  setDefaultValue: setObjectVariableDefaultValue,
  isDefaultValue: (value) => typeof value === 'object',
  tellsValue: false,
  tellChange: (...change) => oTHelper.objectVariables?.clientOp.updateProperty(...change),
})
