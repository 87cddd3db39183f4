/*
 * Holds what the editor knows of the user's cloud dictionaries and tables: the lists of both, the
 * ids registered as in use, and the keys, columns and rows loaded for single ones. The reducer at
 * the end is mostly put together from small helpers that take a field name and return the case for
 * it. Loaded details lie in lists of records found by id, so loading the same one again updates
 * its record instead of adding a second.
 */
import { List, Set } from 'immutable'

import type { CloudSpaceActions } from './actions/otherSliceActions.ts'
import type { ProjectActions } from './actions/projectActions.ts'
import type { CloudColumn, CloudDictKey, CloudTable, CloudTableRow } from './records.ts'
import { changeById, setField } from './setField.ts'
import { createSliceReducer } from './sliceReducer.ts'

type Id = number | string

/**
 * A function and not a constant, so that the time stamp is taken when the state is made, and so
 * that CLEAR_PROJECT can take empty lists from it.
 */
const getInitialState = () => ({
  cloudDictList: [] as readonly { id: Id; name?: string }[],
  cloudTableList: [] as readonly CloudTable[],
  // What the service has registered as used by the open work.
  initialRefDictIds: Set<Id>(),
  initialRefTableIds: Set<Id>(),
  checkedTimeStamp: Date.now(),
  cloudDictKeysList: List<{ readonly id: Id; readonly data: readonly CloudDictKey[] }>(),
  cloudTableColumnList: List<{ readonly id: Id; readonly columns: readonly CloudColumn[] }>(),
  cloudTableDataList: List<{ readonly id: Id; readonly data: readonly CloudTableRow[] }>(),
})
type CloudSpaceState = Readonly<ReturnType<typeof getInitialState>>

const set =
  <Key extends keyof CloudSpaceState>(key: Key) =>
  (state: CloudSpaceState, value: CloudSpaceState[Key]) =>
    setField(state, key, value)

type RefIds = 'initialRefDictIds' | 'initialRefTableIds'
const setIds = (key: RefIds) => (state: CloudSpaceState, ids: readonly Id[]) =>
  setField(state, key, Set(ids))
/**
 * A set drops ids it already holds: adding 2 and 3 to {1, 2} gives {1, 2, 3}. The number 7 and the
 * string '7' count as two different ids, here and in the removal below.
 */
const addIds = (key: RefIds) => (state: CloudSpaceState, ids: readonly Id[]) =>
  setField(state, key, state[key].union(ids))
const removeIds = (key: RefIds) => (state: CloudSpaceState, ids: readonly Id[]) =>
  setField(state, key, state[key].subtract(ids))

/**
 * Merges the detail into the record with the same id, which keeps its place in the list, or
 * appends it when there is none. With 4 and 7 in the list, a detail for 7 changes the second
 * record and one for 9 becomes the third.
 */
const upsert = <T extends { readonly id: Id }>(list: List<T>, detail: T) =>
  list.some(({ id }) => id === detail.id)
    ? changeById(list, detail.id, (old) => ({ ...old, ...detail }))
    : list.push(detail)

type Actions = CloudSpaceActions & Pick<ProjectActions, 'CLEAR_PROJECT'>

export const cloudSpaceReducer = createSliceReducer<CloudSpaceState, Actions>(getInitialState, {
  // People who build the next work with its author would see the contents of other tables.
  CLEAR_PROJECT(state) {
    // Only the loaded contents go. The lists of dictionaries and tables, the registered ids and
    // the time stamp outlive the project.
    const { cloudDictKeysList, cloudTableColumnList, cloudTableDataList } = getInitialState()
    return { ...state, cloudDictKeysList, cloudTableColumnList, cloudTableDataList }
  },
  UPDATE_CLOUD_SPACE_DICT_LIST: set('cloudDictList'),
  UPDATE_CLOUD_SPACE_TABLE_LIST: set('cloudTableList'),
  INIT_CLOUD_SPACE_REF_IDS: (state) => ({
    ...state,
    initialRefDictIds: Set<Id>(),
    initialRefTableIds: Set<Id>(),
  }),
  UPDATE_INITIAL_REF_DICT_IDS: setIds('initialRefDictIds'),
  APPEND_INITIAL_REF_DICT_IDS: addIds('initialRefDictIds'),
  REMOVE_INITIAL_REF_DICT_IDS: removeIds('initialRefDictIds'),
  UPDATE_INITIAL_REF_TABLE_IDS: setIds('initialRefTableIds'),
  APPEND_INITIAL_REF_TABLE_IDS: addIds('initialRefTableIds'),
  REMOVE_INITIAL_REF_TABLE_IDS: removeIds('initialRefTableIds'),
  UPDATE_CHECKED_TIMESTAMP: set('checkedTimeStamp'),

  UPDATE_CLOUD_DICT_KEYS_DETAIL: (state, { id, data }) =>
    setField(state, 'cloudDictKeysList', upsert(state.cloudDictKeysList, { id, data })),
  UPDATE_CLOUD_TABLE_COLUMN_LIST: (state, { id, columns }) =>
    setField(state, 'cloudTableColumnList', upsert(state.cloudTableColumnList, { id, columns })),
  UPDATE_CLOUD_TABLE_DATA: (state, { id, data }) =>
    setField(state, 'cloudTableDataList', upsert(state.cloudTableDataList, { id, data })),
  REMOVE_CLOUD_TABLE_COLUMN_LIST: (state, tableId) =>
    setField(
      state,
      'cloudTableColumnList',
      state.cloudTableColumnList.filter(({ id }) => id !== tableId),
    ),
  // Writes the columns into the table's record in the table list, not into cloudTableColumnList.
  // For an unknown id the state object itself is returned, since map would build a new array even
  // without a match.
  UPDATE_CLOUD_TABLE_LIST_COLUMNS: (state, { id, columns }) =>
    state.cloudTableList.some((table) => table.id === id)
      ? setField(
          state,
          'cloudTableList',
          state.cloudTableList.map((table) => (table.id === id ? { ...table, columns } : table)),
        )
      : state,
})
