/*
 * Puts the editor's slices together into one store and offers typed ways to reach it. Actions pass
 * the task middleware on their way to the reducers, and the tasks it works with are kept in a map
 * by name. Other code can dispatch an action and go on, or wait for the outcome of its task.
 */
import { applyMiddleware, combineReducers, legacy_createStore, type Store } from 'redux'

import { createTaskMiddleware, type Task } from '#base/taskMiddleware.ts'

import type { EditorAction, EditorActionType } from './actions/editorActions.ts'
import { cloudSpaceReducer } from './cloudSpace.ts'
import { coEditorsReducer } from './coEditors.ts'
import { commonReducer } from './common.ts'
import { dataWatchReducer } from './dataWatch/dataWatch.ts'
import { popUpsReducer } from './popUps.ts'
import { projectReducer } from './project.ts'
import { resourcesReducer } from './resources.ts'
import { uiConfigReducer } from './uiConfig.ts'

/**
 * The keys are the names under which selectors find the slices, and some differ from the
 * reducers': the co-editing state lies under oTState, the pop-ups under block.
 */
export const editorRootReducer = combineReducers({
  common: commonReducer,
  project: projectReducer,
  block: popUpsReducer,
  dataWatch: dataWatchReducer,
  oTState: coEditorsReducer,
  resource: resourcesReducer,
  uiConfig: uiConfigReducer,
  cloudSpace: cloudSpaceReducer,
})
export type EditorState = ReturnType<typeof editorRootReducer>

/** Filled when the editor starts: until then actions only change the state. */
export const editorTasks = new Map<string, Task>()

export const editorStore: Store<EditorState> = legacy_createStore(
  editorRootReducer,
  applyMiddleware(createTaskMiddleware(editorTasks)),
)

export const getEditorStore = (): Store<EditorState> => editorStore

export const getEditorLanguage = (): string => editorStore.getState().common.language

export const dispatchEditorAction = <Type extends EditorActionType>(
  action: EditorAction<Type>,
): EditorAction<Type> => editorStore.dispatch(action)

/** Waits for the task that takes the action, and fails when it does. */
export const dispatchAndWait = <Type extends EditorActionType>(
  action: EditorAction<Type>,
): Promise<unknown> =>
  new Promise((resolve, reject) => {
    // The callbacks travel on a copy, so the caller's action stays as it was. The promise stays
    // open until one of them is called; an error thrown by dispatch itself rejects it too.
    editorStore.dispatch({ ...action, resolve, reject })
  })
