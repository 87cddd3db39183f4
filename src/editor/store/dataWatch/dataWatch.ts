/*
 * Holds the entries of the data watch, one for each variable or data widget, together with its
 * table dialog and its toast. Entries are made by createDataWatchEntry and enter the list through
 * the initial load or one by one, after which they are changed by id. Resetting puts variables
 * back to their default values, while clearing either empties the list or stops the watching.
 */
import { List } from 'immutable'

import type { DataWatchActions } from '../actions/otherSliceActions.ts'
import type { DataWatchEntry } from '../records.ts'
import { changeById, setField } from '../setField.ts'
import { createSliceReducer } from '../sliceReducer.ts'

type Fields = Readonly<Record<string, unknown>>

const initialState = {
  configs: {} as Fields,
  variableList: List<DataWatchEntry>(),
  tableDataDialog: { visible: false } as Fields & { visible: boolean },
  dataWatchToast: { visible: false } as { visible: boolean; toast?: string; showIcon?: boolean },
}
type DataWatchState = Readonly<typeof initialState>

const VARIABLE_TYPES = ['PRIMITIVE', 'DICT', 'LIST']

/** Later sources win: the defaults, the options, then the fields. */
export function createDataWatchEntry(
  type: string,
  fields: Partial<DataWatchEntry>,
  options: Partial<DataWatchEntry> = {},
): DataWatchEntry {
  // An entry that names no screen belongs to the scope 'GLOBAL', which other code compares with
  // literally.
  const defaults = { isFold: true, screenId: 'GLOBAL', isWatching: true, selected: true }
  const entry = { type, ...defaults, ...options, ...fields } as DataWatchEntry
  // The selection follows the watching, whatever the sources say: with the option isWatching:
  // false, the default selected: true ends up as false. Only a strict true counts as watched.
  return { ...entry, selected: entry.isWatching === true }
}

export const dataWatchReducer = createSliceReducer<DataWatchState, DataWatchActions>(
  () => initialState,
  {
    INIT_PROJECT_DATA_WATCH: (state, { configs, variableList }) => ({
      ...state,
      configs,
      variableList: List(variableList),
    }),
    // An id appears once in the list when added this way: a known one has its entry replaced
    // whole, in the same place, and a new one goes to the end.
    ADD_DATA_WATCH_VARIABLE: (state, entry) => {
      const { variableList } = state
      const isThere = variableList.some(({ id }) => id === entry.id)
      return setField(
        state,
        'variableList',
        isThere ? changeById(variableList, entry.id, () => entry) : variableList.push(entry),
      )
    },
    // An unknown id returns the very same state. The check is needed because findIndex gives -1
    // then, which the list's delete would take as the last entry.
    DELETE_DATA_WATCH_VARIABLE: (state, id) => {
      const index = state.variableList.findIndex((entry) => entry.id === id)
      return index < 0 ? state : setField(state, 'variableList', state.variableList.delete(index))
    },
    UPDATE_DATA_WATCH_VARIABLE_PROPERTY: (state, { id, property, value }) =>
      setField(
        state,
        'variableList',
        changeById(state.variableList, id, (entry) => ({ ...entry, [property]: value })),
      ),
    // Only variables have a default worth going back to. Widget entries carry a placeholder there,
    // which would overwrite their data.
    RESET_DATA_WATCH_VALUE: (state) =>
      setField(
        state,
        'variableList',
        state.variableList.map((entry) =>
          VARIABLE_TYPES.includes(entry.type)
            ? setField(entry, 'value', entry.defaultValue)
            : entry,
        ),
      ),
    // With isAll the entries are gone; without it they stay on offer and are only no longer
    // watched.
    CLEAR_DATA_WATCH_VALUE: (state, isAll) =>
      setField(
        state,
        'variableList',
        isAll ? List() : state.variableList.map((entry) => setField(entry, 'isWatching', false)),
      ),
    SET_TABLE_DATA_WATCH_DIALOG: (state, info) =>
      setField(state, 'tableDataDialog', { ...info } as DataWatchState['tableDataDialog']),
    SHOW_DATAWATCH_TOAST: (state, { toast, showIcon = false }) =>
      setField(state, 'dataWatchToast', { visible: true, toast, showIcon }),
    HIDE_DATAWATCH_TOAST: (state) => setField(state, 'dataWatchToast', { visible: false }),
  },
)
