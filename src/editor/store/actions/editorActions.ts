/*
 * Merges the payload maps of the slices and tasks into one, and derives from it the union of
 * actions that can be sent. A new key in a merged map is thus enough for a new action, but two
 * maps can't give one key different payloads.
 */
import type { CommonActions } from './commonActions.ts'
import type {
  CloudSpaceActions,
  CoEditorActions,
  DataWatchActions,
  ResourceActions,
  UiConfigActions,
} from './otherSliceActions.ts'
import type { PopUpActions } from './popUpActions.ts'
import type { ProjectActions } from './projectActions.ts'
import type {
  CloudSpaceTasks,
  CoEditTasks,
  ProjectTasks,
  ResourceTasks,
  UserTasks,
  VariableTasks,
} from './taskActions.ts'

/** All that one can ask of the editor: from an action's type to its payload. */
export interface EditorActions
  extends
    CommonActions,
    ProjectActions,
    PopUpActions,
    DataWatchActions,
    CoEditorActions,
    ResourceActions,
    CloudSpaceActions,
    UiConfigActions,
    ProjectTasks,
    VariableTasks,
    UserTasks,
    CoEditTasks,
    ResourceTasks,
    CloudSpaceTasks {}

export type EditorActionType = keyof EditorActions

/**
 * Pairs each type with its own payload. `{ type: 'CLEAR_PROJECT' }` is complete, but
 * `ASYNC_SAVE_PROJECT` needs at least `payload: {}`, since `undefined` doesn't fit its options.
 */
export type EditorAction<Type extends EditorActionType = EditorActionType> = {
  [T in Type]: undefined extends EditorActions[T]
    ? { type: T; payload?: EditorActions[T] }
    : { type: T; payload: EditorActions[T] }
}[Type]
