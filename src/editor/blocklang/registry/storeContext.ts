import type { DropdownOption } from '#blocks/tamber.ts'
import { dispatchEditorAction, editorStore, type EditorState } from '#editor/store/editorStore.ts'
import type { VariableRecord } from '#editor/store/records.ts'
import { selectCurrentScreen } from '#editor/store/selectors.ts'
import { getImageFileList } from '#editor/store/widgets/imageFiles.ts'
import { getWidgetById } from '#work/editorWidgetMap.ts'
import { getWidgetDisplayTitle } from '#work/widgetDisplayTitle.ts'

import type { EditorContext, ScreenOption } from './editorContext.ts'

type Variables = readonly VariableRecord[]

const listVariables = (own: Variables = [], global: Variables): DropdownOption[] =>
  [...own, ...global].map(({ name, id }) => [name, id])

/** Answers from the editor's state. What belongs to the screen on show stands before what is global. */
export const storeContext: EditorContext = {
  getWidgetListByType(type) {
    const state = editorStore.getState()
    const { widgetIds = [], invisibleWidgetIds = [] } = selectCurrentScreen(state) ?? {}
    return [...widgetIds, ...invisibleWidgetIds, ...state.project.globalWidgetIds]
      .filter((id) => getWidgetById(id)?.type === type)
      .map((id) => [getWidgetDisplayTitle(id), id])
  },
  getPrimitiveVariableList: remember(
    (state) => [selectCurrentScreen(state)?.primitiveVariables, state.project.globalVariableList],
    listVariables,
  ),
  getArrayVariableList: remember(
    (state) => [selectCurrentScreen(state)?.arrayVariables, state.project.globalArrayList],
    listVariables,
  ),
  getObjectVariableList: remember(
    (state) => [selectCurrentScreen(state)?.objectVariables, state.project.globalObjectList],
    listVariables,
  ),
  getBroadcastList: remember(
    (state) => [selectCurrentScreen(state)?.broadcasts],
    // Two people may have added one name: it's the same broadcast.
    (names = []): DropdownOption[] => Array.from(new Set(names), (name) => [name, name]),
  ),
  getImageFiles: () => getImageFileList().map(({ id }) => [id, id]),
  getIconFiles: remember(
    ({ resource }) => [resource.iconFileList],
    (files): DropdownOption[] => files.toArray().map(({ id, name }) => [`${name}.svg`, id]),
  ),
  getScreenList: remember(
    ({ project }) => [project.screens],
    (screens): ScreenOption[] =>
      screens
        .toArray()
        .map(({ id, title, snapshot }) => ({ type: 'basic', text: title, value: id, snapshot })),
  ),
  getSliderVisible: () => editorStore.getState().block.slider.visible,
  dispatchAction: dispatchEditorAction,
}

/** Makes the answer anew only when what it is made of has changed. */
function remember<Parts extends unknown[], Answer>(
  select: (state: EditorState) => readonly [...Parts],
  make: (...parts: Parts) => Answer,
): () => Answer {
  let last: { parts: readonly unknown[]; answer: Answer } | undefined
  return () => {
    const parts = select(editorStore.getState())
    if (last?.parts.some((part, index) => part !== parts[index]) ?? true) {
      last = { parts, answer: make(...parts) }
    }
    return last!.answer
  }
}
