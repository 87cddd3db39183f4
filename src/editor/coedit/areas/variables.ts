// Variables, lists and dictionaries: three kinds that are shared in the same way.
import type { Path } from 'ot-json1'

import {
  asyncAddArrayVariable,
  asyncAddObjectVariable,
  asyncAddPrimitiveVariable,
  asyncDeleteArrayVariable,
  asyncDeleteObjectVariable,
  asyncDeletePrimitiveVariable,
  asyncUpdateArrayVariableProperty,
  asyncUpdateObjectVariableProperty,
  asyncUpdatePrimitiveVariableProperty,
  deleteArrayVariable,
  deleteObjectVariable,
  deletePrimitiveVariable,
} from '#editor/store/actions/creators.ts'
import type { EditorAction } from '#editor/store/actions/editorActions.ts'
import type { VariableProperty } from '#editor/store/actions/taskActions.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import type { VariableScope } from '#editor/store/enumerations.ts'
import type { VariableRecord } from '#editor/store/records.ts'
import { selectScreenById } from '#editor/store/selectors.ts'

import type { ComponentAtPath } from '../operations.ts'
import {
  copyShared,
  findRecord,
  insertItemOp,
  readRemoved,
  send,
  type ServerOp,
  setOp,
} from './sharedValues.ts'

type ScreenList = 'primitiveVariables' | 'arrayVariables' | 'objectVariables'
type GlobalList = 'globalVariableList' | 'globalArrayList' | 'globalObjectList'
type Key = VariableProperty['key']

export type ChangeVariable = (
  scope: VariableScope,
  screenId: string | undefined,
  id: string,
  key: string,
  value: unknown,
) => void

interface VariableKind {
  globalList: GlobalList
  screenList: ScreenList
  missing: { GLOBAL: string; SCREEN: string }
  add: (
    scope: VariableScope,
    variable: VariableRecord,
    screenId: string,
    index: number,
  ) => EditorAction
  remove: (scope: VariableScope, id: string, screenId: string) => EditorAction
  /** For a variable that comes back at another place: the blocks that name it stay. */
  takeOut: (scope: VariableScope, id: string, screenId: string) => EditorAction
  change: (
    scope: VariableScope,
    id: string,
    key: Key,
    value: unknown,
    screenId: string,
  ) => EditorAction
}

function shareVariables({ globalList, screenList, missing, ...actions }: VariableKind) {
  const listPath = (scope: VariableScope, screenId = ''): Path =>
    scope === 'GLOBAL' ? [globalList] : ['screens', screenId, screenList]

  /** Where the path reaches a variable, or one of its properties. */
  function locate(path: Path) {
    const [root, screenId, list] = path as string[]
    if (root === globalList && path.length > 1) {
      const [, index, key] = path as [string, number, Key?]
      return { scope: 'GLOBAL', screenId: '', index, key } as const
    }
    if (root !== 'screens' || list !== screenList || path.length < 4) return undefined
    const [, , , index, key] = path as [string, string, string, number, Key?]
    return { scope: 'SCREEN', screenId: screenId!, index, key } as const
  }

  const change: ChangeVariable = (scope, screenId, id, key, value) => {
    const variable = findRecord(listPath(scope, screenId), id)
    if (!variable) return
    // Until a program runs, a variable has its default.
    const keys = key === 'defaultValue' ? [key, 'value'] : [key]
    send(...keys.map((changed) => setOp([...variable, changed], value)))
  }

  const clientOp = {
    add: (
      scope: VariableScope,
      screenId: string | undefined,
      id: string,
      name: string,
      defaultValue: unknown,
      index: number,
    ): void => {
      const variable: VariableRecord = { id, name, defaultValue, value: defaultValue }
      send(insertItemOp(listPath(scope, screenId), variable, index))
    },
    remove: (scope: VariableScope, screenId: string | undefined, id: string): void => {
      const variable = findRecord(listPath(scope, screenId), id)
      if (variable) send(setOp(variable, undefined))
      else console.error(missing[scope])
    },
  }

  const serverOp = {
    pick({ path, op }: ComponentAtPath) {
      const place = locate(path)
      const id = readRemoved<VariableRecord>(path)?.id
      if (!place || place.key || !id) return
      const remove = op.r ? actions.remove : actions.takeOut
      dispatchEditorAction(remove(place.scope, id, place.screenId))
    },
    drop({ path }: ComponentAtPath) {
      const place = locate(path)
      const variable = copyShared<VariableRecord>(path.slice(0, place?.key ? -1 : undefined))
      if (!place || !variable) return
      const { scope, screenId, index, key } = place
      const { project } = editorStore.getState()
      const shown =
        scope === 'GLOBAL'
          ? project[globalList]
          : selectScreenById(editorStore.getState(), screenId)?.[screenList]
      if (key) {
        dispatchEditorAction(actions.change(scope, variable.id, key, variable[key], screenId))
      } else if (!shown?.some(({ id }) => id === variable.id)) {
        // A new screen brings its own.
        dispatchEditorAction(actions.add(scope, variable, screenId, index))
      }
    },
  } satisfies ServerOp

  return { clientOp, change, serverOp }
}

const primitives = shareVariables({
  globalList: 'globalVariableList',
  screenList: 'primitiveVariables',
  missing: {
    GLOBAL: "can't find index of globalVariableList",
    SCREEN: "can't find index of primitiveVariable",
  },
  add: (scope, { id, name, defaultValue }, screenId, index) =>
    asyncAddPrimitiveVariable(scope, id, name, defaultValue, screenId, index, undefined, false),
  remove: (scope, id, screenId) => asyncDeletePrimitiveVariable(scope, id, screenId, false),
  takeOut: deletePrimitiveVariable,
  change: (scope, id, key, value, screenId) =>
    asyncUpdatePrimitiveVariableProperty(scope, id, key, value, screenId, false),
})
export const primitiveVariables = {
  clientOp: { ...primitives.clientOp, update: primitives.change },
  serverOp: primitives.serverOp,
}

const arrays = shareVariables({
  globalList: 'globalArrayList',
  screenList: 'arrayVariables',
  missing: {
    GLOBAL: "can't find index of arrayVariable",
    SCREEN: "can't find index of arrayVariable",
  },
  add: (scope, { id, name, defaultValue }, screenId, index) =>
    asyncAddArrayVariable(scope, id, name, defaultValue, screenId, index, undefined, false),
  remove: (scope, id, screenId) => asyncDeleteArrayVariable(scope, id, screenId, false),
  takeOut: deleteArrayVariable,
  change: (scope, id, key, value, screenId) =>
    asyncUpdateArrayVariableProperty(scope, id, key, value, screenId, false),
})
export const arrayVariables = {
  clientOp: { ...arrays.clientOp, updateProperty: arrays.change },
  serverOp: arrays.serverOp,
}

const objects = shareVariables({
  globalList: 'globalObjectList',
  screenList: 'objectVariables',
  missing: {
    GLOBAL: "can't find index of objectVariable",
    SCREEN: "can't find index of objectVariable",
  },
  add: (scopeType, { id, name, defaultValue }, screenId, index) =>
    asyncAddObjectVariable({ scopeType, id, name, defaultValue, screenId, index, isEmitOT: false }),
  remove: (scope, id, screenId) => asyncDeleteObjectVariable(scope, id, screenId, false),
  takeOut: deleteObjectVariable,
  change: (scopeType, id, key, value, screenId) =>
    asyncUpdateObjectVariableProperty({ scopeType, id, key, value, screenId, isEmitOT: false }),
})
export const objectVariables = {
  clientOp: { ...objects.clientOp, updateProperty: objects.change },
  serverOp: objects.serverOp,
}
