/*
 * Keeps the flags that tell which editor parts are shown, and the reducer that changes them. An
 * action's payload reaches its case through createSliceReducer, and the case returns the next
 * state. The two general cases first drop top-level keys that the state lacks.
 */
import { mergeDeep } from 'immutable'

import { hasOwn } from '#base/values.ts'

import type { UiConfigActions } from './actions/otherSliceActions.ts'
import { UiVisibility } from './enumerations.ts'
import { setField } from './setField.ts'
import { createSliceReducer } from './sliceReducer.ts'

const shown = <const Names extends readonly string[]>(...names: Names) =>
  Object.fromEntries(names.map((name) => [name, UiVisibility.Show])) as Record<
    Names[number],
    UiVisibility
  >

/** Which parts of the editor people see. */
const initialState = {
  header: {
    ...shown('logo', 'projectName', 'coll', 'save', 'cloudDBManager', 'cloudSpaceManager'),
    ...shown('cutLine', 'package', 'userInfo', 'preventLeave'),
    file: shown(
      'newProject',
      'openMyProject',
      'saveAs',
      'showHistory',
      'openLocalFile',
      'exportLocalFile',
    ),
    tutorial: shown('tutorial', 'feedback', 'releaseInfo', 'about'),
    help: shown('ruler', 'stage'),
  },
  ...shown('widgetPanel', 'stage', 'widgetEditor', 'workspace', 'screenPanel', 'resourceLibrary'),
}
export type UiConfigState = Readonly<typeof initialState>

/**
 * Checks top-level keys alone; what is nested under header passes as given.
 */
const withoutUnknown = (state: UiConfigState, given: object) =>
  Object.fromEntries(Object.entries(given).filter(([key]) => hasOwn(state, key)))

export const uiConfigReducer = createSliceReducer<UiConfigState, UiConfigActions>(
  () => initialState,
  {
    // Replaces whole entries: a given header of { logo } leaves no other header flag.
    SET_UI_CONFIG: (state, given) => ({ ...state, ...withoutUnknown(state, given) }),
    // Merges into nested objects, so here a header of { logo } keeps the other flags.
    UPDATE_UI_CONFIG: (state, given) => mergeDeep(state, withoutUnknown(state, given)),
    SET_UI_PREVENT_LEAVE_CONFIG: (state, preventLeave) =>
      setField(state, 'header', { ...state.header, preventLeave }),
  },
)
