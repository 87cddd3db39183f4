// The variables, lists and dictionaries of the open work, and what one does to them.
import { dispatchEditorAction, editorStore, selectScreenById } from '#editor/editor.ts'

import { newThings, scopeOf, type NewThing } from './newThings.ts'

/** Of the whole work, or of one screen. */
export interface DataPlace {
  screenId?: string
}

type Change = { key: 'name' | 'defaultValue'; value: unknown }
type Project = ReturnType<typeof editorStore.getState>['project']
export type Variable = Project['globalVariableList'][number]

export interface DataKind {
  label: string
  newThing: NewThing
  list: (place: DataPlace) => readonly Variable[]
  change: (place: DataPlace, id: string, change: Change) => void
  remove: (place: DataPlace, id: string) => void
}

const getProject = () => editorStore.getState().project
const getScreen = ({ screenId = '' }: DataPlace) =>
  selectScreenById(editorStore.getState(), screenId)

export const dataKinds: DataKind[] = [
  {
    label: '变量',
    newThing: newThings.VAR,
    list: (place) => getScreen(place)?.primitiveVariables ?? getProject().globalVariableList,
    change: (place, id, change) =>
      dispatchEditorAction({
        type: 'ASYNC_UPDATE_PRIMITIVE_VARIABLE_PROPERTY',
        payload: { variableType: scopeOf(place), ...place, id, ...change },
      }),
    remove: (place, id) =>
      dispatchEditorAction({
        type: 'ASYNC_DELETE_PRIMITIVE_VARIABLE',
        payload: { variableType: scopeOf(place), ...place, id },
      }),
  },
  {
    label: '列表',
    newThing: newThings.ARRAY,
    list: (place) => getScreen(place)?.arrayVariables ?? getProject().globalArrayList,
    change: (place, id, change) =>
      dispatchEditorAction({
        type: 'ASYNC_UPDATE_ARRAY_VARIABLE_PROPERTY',
        payload: { arrayType: scopeOf(place), ...place, id, ...change },
      }),
    remove: (place, id) =>
      dispatchEditorAction({
        type: 'ASYNC_DELETE_ARRAY_VARIABLE',
        payload: { arrayType: scopeOf(place), ...place, id },
      }),
  },
  {
    label: '字典',
    newThing: newThings.OBJECT,
    list: (place) => getScreen(place)?.objectVariables ?? getProject().globalObjectList,
    change: (place, id, change) =>
      dispatchEditorAction({
        type: 'ASYNC_UPDATE_OBJECT_VARIABLE_PROPERTY',
        payload: { scopeType: scopeOf(place), ...place, id, ...change },
      }),
    remove: (place, id) =>
      dispatchEditorAction({
        type: 'ASYNC_DELETE_OBJECT_VARIABLE',
        payload: { scopeType: scopeOf(place), ...place, id },
      }),
  },
]

/** Blocks offer the things of the work beside those of the screen, where nobody could tell two of one name apart. */
export function listTakenNames({ list }: DataKind, place: DataPlace): string[] {
  const screens = getProject().screens.toArray()
  const places = place.screenId ? [place] : screens.map(({ id }) => ({ screenId: id }))
  return [{}, ...places].flatMap((each) => list(each)).map(({ name }) => name)
}
