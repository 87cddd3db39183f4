/*
 * Maps action types to payloads for data watching, co-editing, resources, cloud space and the UI
 * configuration. `EditorActions` extends these maps, so a key here becomes an action type there.
 * An `undefined` payload marks an action that says everything by its type. Some payloads are bare
 * values and others wrap the value in an object, so look up the shape before sending.
 */
import type { List } from 'immutable'

import type { IconFileRecord, ImageFileRecord, SoundFileRecord } from '#work/records.ts'

import type { UiVisibility } from '../enumerations.ts'
import type {
  CloudColumn,
  CloudDictKey,
  CloudTable,
  CloudTableRow,
  CooperationUser,
  DataWatchEntry,
  UserFocusInfo,
} from '../records.ts'
import type { UiConfigState } from '../uiConfig.ts'

type Id = number | string
type Fields = Readonly<Record<string, unknown>>

export interface DataWatchActions {
  INIT_PROJECT_DATA_WATCH: { configs: Fields; variableList: readonly DataWatchEntry[] }
  ADD_DATA_WATCH_VARIABLE: DataWatchEntry
  DELETE_DATA_WATCH_VARIABLE: string
  /**
   * `value` isn't tied to `property`: the compiler accepts a value of the wrong kind for the
   * chosen field, so the sender has to match them.
   */
  UPDATE_DATA_WATCH_VARIABLE_PROPERTY: {
    id: string
    property: keyof DataWatchEntry
    value: unknown
  }
  RESET_DATA_WATCH_VALUE: undefined
  CLEAR_DATA_WATCH_VALUE: boolean | undefined
  SET_TABLE_DATA_WATCH_DIALOG: Fields
  SHOW_DATAWATCH_TOAST: { toast: string; showIcon?: boolean }
  HIDE_DATAWATCH_TOAST: undefined
}

export interface CoEditorActions {
  INITIAL_OT_STATE: undefined
  /**
   * `null` is a valid id, but the key itself can't be left out.
   */
  SET_COLL_WORK_ID: { id: string | null }
  SET_IS_AUTHOR: { isAuthor: boolean }
  SET_HAS_UNSENT_CHANGES: boolean
  SET_IS_BEHIND: boolean
  SET_EDIT_COOPERATION_INVITATION_URL: { url: string }
  SET_READONLY_COOPERATION_INVITATION_URL: { url: string }
  UPDATE_COOPERATION_USER_LIST: { list: readonly CooperationUser[] }
  UPDATE_ONLINE_COOPERATION_USER_LIST: { list: readonly CooperationUser[] }
  /**
   * Takes an immutable `List`, unlike the user lists above, so a plain array must be converted
   * first.
   */
  UPDATE_USER_FOCUS_OT_INFO_LIST: { list: List<UserFocusInfo> }
  UPDATE_ONLINE_COOPERATION_USER_COLOR_RECORD: { colors: Readonly<Record<string, string>> }
}

export interface ResourceActions {
  ADD_IMAGE_RESOURCE_LIBRARY: { imageFile: ImageFileRecord }
  DELETE_IMAGE_RESOURCE_LIBRARY: { id: string }
  /**
   * One `index` serves the whole batch, however many files it holds.
   */
  ADD_SOUND_STATE: { soundFiles: readonly SoundFileRecord[]; index?: number }
  ADD_ICON_STATE: { iconFiles: readonly IconFileRecord[]; index?: number }
  REMOVE_SOUND_STATE: { id: string }
  REMOVE_ICON_STATE: { id: string }
  RENAME_SOUND_STATE: { id: string; name: string }
  RENAME_ICON_STATE: { id: string; name: string }
  CHANGE_SOUND_URL: { id: string; cdnUrl: string }
  CHANGE_ICON_URL: { id: string; cdnUrl: string }
  REPLACE_SOUND_RESOURCE: { soundFileList: readonly SoundFileRecord[] }
  REPLACE_ICON_RESOURCE: { iconFileList: readonly IconFileRecord[] }
  SHOW_RESOURCE_LIBRARY_DIALOG: Fields
  HIDE_RESOURCE_LIBRARY_DIALOG: undefined
  TOGGLE_RESOURCE_LIBRARY_DIALOG_VISIBLE: { visible: boolean }
  UPDATE_RESOURCE_LIBRARY_AREA: undefined
}

export interface CloudSpaceActions {
  UPDATE_CLOUD_SPACE_DICT_LIST: readonly { id: Id; name?: string }[]
  UPDATE_CLOUD_SPACE_TABLE_LIST: readonly CloudTable[]
  INIT_CLOUD_SPACE_REF_IDS: undefined
  /**
   * A bare array of ids. As an id may be a number or a string, 7 and '7' are different ids under
   * strict comparison.
   */
  UPDATE_INITIAL_REF_DICT_IDS: readonly Id[]
  APPEND_INITIAL_REF_DICT_IDS: readonly Id[]
  REMOVE_INITIAL_REF_DICT_IDS: readonly Id[]
  UPDATE_INITIAL_REF_TABLE_IDS: readonly Id[]
  APPEND_INITIAL_REF_TABLE_IDS: readonly Id[]
  REMOVE_INITIAL_REF_TABLE_IDS: readonly Id[]
  UPDATE_CHECKED_TIMESTAMP: number
  UPDATE_CLOUD_DICT_KEYS_DETAIL: { id: Id; data: readonly CloudDictKey[] }
  UPDATE_CLOUD_TABLE_COLUMN_LIST: { id: Id; columns: readonly CloudColumn[] }
  /**
   * Has the same payload shape as the action above, so the compiler won't notice if one is sent
   * for the other.
   */
  UPDATE_CLOUD_TABLE_LIST_COLUMNS: { id: Id; columns: readonly CloudColumn[] }
  /**
   * The id itself, not `{ id }` as in the neighbouring actions.
   */
  REMOVE_CLOUD_TABLE_COLUMN_LIST: Id
  UPDATE_CLOUD_TABLE_DATA: { id: Id; data: readonly CloudTableRow[] }
}

export interface UiConfigActions {
  SET_UI_CONFIG: Partial<UiConfigState>
  /**
   * Accepts any object, so a misspelt key passes here that `SET_UI_CONFIG` would reject.
   */
  UPDATE_UI_CONFIG: object
  SET_UI_PREVENT_LEAVE_CONFIG: UiVisibility
}
