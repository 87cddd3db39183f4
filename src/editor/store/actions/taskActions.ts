/*
 * Defines the payloads of tasks, which ask for more work than a single change of the store. Many
 * mirror a store action and add flags: whether to tell co-editors, what to redraw, or a callback
 * that hands a new id to a block. These extras are small types joined to the payload with `&`, so
 * a task's flags show in its type. Other tasks save, package, publish, import files or fetch cloud
 * data.
 */
import type { LocalDocumentItem } from '#work/localDocuments.ts'
import type {
  IconFileRecord,
  ImageFileRecord,
  Position,
  Size,
  SoundFileRecord,
  WidgetRecord,
} from '#work/records.ts'

import type {
  EditPermission,
  ProjectJsonFrom,
  ProjectSourceTag,
  VariableScope,
} from '../enumerations.ts'
import type {
  CloudColumn,
  CloudDictKey,
  CloudTable,
  CooperationUser,
  UserFocusInfo,
  UserInfo,
} from '../records.ts'

type Id = number | string
/** False for what came from a co-editor: it isn't sent back. */
type Emit = { isEmitOT?: boolean }
/** Redraw the screen, or its property panel, as well. */
type Redraw = { shouldUpdatePreviewArea?: boolean; shouldUpdateEditArea?: boolean }
/** Lets the block field that asked for a new thing choose it. */
type ForBlock = { setBlockValue?: ((id: string) => void) | undefined }
/**
 * Declared separately from the type of the same name in `projectActions.ts`. A change to the scope
 * keys has to be made in both.
 */
type InScope<Key extends string> = Record<Key, VariableScope> & { id: string; screenId?: string }
export type NewVariable = { name: string; defaultValue: unknown; index?: number } & ForBlock & Emit
/**
 * One task covers several properties, told apart by `key`: `{ key: 'name', value: 'score' }`
 * renames, `{ key: 'defaultValue', value: 0 }` sets the default. `value` is `unknown`, so the
 * compiler won't object to a number given as a name.
 */
export type VariableProperty = { key: 'name' | 'defaultValue' | 'value'; value: unknown } & Emit

/**
 * Every option may be left out, but the payload may not: a project with no options is asked for
 * with `{}`.
 */
export interface CreateProjectOptions {
  json?: unknown
  jsonFrom?: ProjectJsonFrom
  lastSavedTime?: number
  isAuthor?: boolean
  isCollWork?: boolean
  projectId?: string
  editPermission?: EditPermission
  sourceTag?: ProjectSourceTag
  sourceId?: string
  /** Where the project of a saved work lies. */
  kzbUrl?: string
}
export interface SaveProjectOptions {
  isUpdate?: boolean
  isAutoSave?: boolean
  isNeedReport?: boolean
  isSaveAs?: boolean
  /** Fails when another window has saved the work since, in place of writing over it. */
  sparesOtherVersion?: boolean
}

/**
 * `CHANGE_PROJECT_TITLE` only changes the store. `ASYNC_CHANGE_PROJECT_TITLE` also notes that the work has
 * changed, and tells co-editors. Where there are both, send this one.
 */
export interface ProjectTasks {
  ASYNC_CREATE_PROJECT: CreateProjectOptions
  IMPORT_PROJECT_FROM_TO_DOC: { json: unknown }
  COLL_SET_DOC: { json?: unknown }
  ASYNC_GET_PROJECT_ERROR: { code: number | string }
  ASYNC_SET_PROJECT_CURRENT_SCREEN_INDEX: { index: number; shouldSaveCurrentData?: boolean }
  ASYNC_CREATE_PROJECT_SCREEN: { index?: number }
  /**
   * When applying a co-editor's removal, pass `isEmitOT: false` explicitly; leaving it out doesn't
   * mark the change as theirs.
   */
  ASYNC_REMOVE_PROJECT_SCREEN: { screenId: string } & Emit
  ASYNC_COPY_PROJECT_SCREEN: { screenId: string }
  SORT_SCREEN_BY_SCREEN_IDS: { screenIds: readonly string[] }
  ASYNC_UPDATE_PROJECT_SCREEN_COMMON_ATTRIBUTE: {
    screenId: string
    key: string
    value: unknown
  } & Emit
  ASYNC_CHANGE_PROJECT_TITLE: { title: string } & Emit
  /**
   * Names a widget type, not an id, since the widget doesn't exist yet. `setBlockValue` is how the
   * asking block learns the new id.
   */
  ASYNC_INSERT_PROJECT_WIDGET: {
    widgetType: string
    screenId?: string
    position?: Position
    /** In place of the type's own. */
    size?: Size | undefined
    attributes?: Readonly<Record<string, unknown>>
  } & ForBlock
  /**
   * Unlike the task above, this and the next take the id of a widget, and offer no size,
   * attributes or block callback.
   */
  ASYNC_INSERT_BRUSH_WIDGET: { widgetId: string; position?: Position }
  ASYNC_INSERT_ACTOR_WIDGET: { widgetId: string; position?: Position }
  ASYNC_DELETE_PROJECT_WIDGET: { widgetId: string; screenId?: string } & Emit
  /** Copies with ids of their own, which the widget map holds already. */
  ASYNC_COPY_WIDGET_TO_SCREEN: { screenId?: string; widgetCloneList: readonly WidgetRecord[] }
  ASYNC_SELECT_PROJECT_WIDGET: { widgetId: string | undefined } & Emit
  /**
   * Takes neither redraw flags nor `isEmitOT`. A change that needs them has to go through the task
   * below, which accepts both.
   */
  ASYNC_UPDATE_PROJECT_WIDGET_ATTRIBUTE: { widgetId: string; key: string; value: unknown }
  ASYNC_UPDATE_PROJECT_WIDGET_COMMON_ATTRIBUTE: {
    widgetId: string
    key: string
    value: unknown
    isBasePropertyPriority?: boolean
  } & Redraw &
    Emit
  ASYNC_UPDATE_PROJECT_WIDGET_TITLE: { widgetId: string; title: string } & Redraw & Emit
  /**
   * `widgetIds` is a list belonging to `widgetId`, and `screenId` is required here, though
   * optional in several other widget tasks.
   */
  ASYNC_UPDATE_PROJECT_WIDGET_IDS: {
    screenId: string
    widgetId: string
    widgetIds: readonly string[]
  } & Redraw &
    Emit
  ASYNC_REGISTER_EXTENSION_WIDGET: { widgetType: string }
  ASYNC_INITIAL_MY_EXTENSION_WIDGETS: undefined
  ASYNC_CHANGE_DATA_VIEWER_TEMPLATE: {
    widgetId: string
    templateType: string
    onSuccess?: () => void
  }
  ASYNC_RESET_DATA_VIEWER_BINDINGS: { gridId: string; deleteColumnIdList: readonly string[] }
  ASYNC_LOCATE_BLOCK_POSITION: { screenId: string; blockId: string }
  /**
   * Send `{}` for a save without options; the payload can't be omitted.
   */
  ASYNC_SAVE_PROJECT: SaveProjectOptions
  ASYNC_CANCEL_SAVE_PROJECT: undefined
  ASYNC_UPDATE_PROJECT_API_TOKEN: undefined
  ASYNC_PLAY_PROJECT: { isPlayCurrentScreen?: boolean }
  ASYNC_PACKAGE_PROJECT: undefined
  ASYNC_CANCEL_PACKAGE: undefined
  ASYNC_GET_PACKAGE_INFO: undefined
  /**
   * `null` must be passed, as `undefined` doesn't fit: `{ type, payload: null }`.
   */
  ASYNC_UPDATE_PROJECT_PACKAGE_PROGRESS: null
  ASYNC_EXPORT_PROJECT_AS_JSON: { shouldCloneCloud?: boolean }
  PUBLISH_WORK_TO_COMMUNITY: {
    name: string
    description: string
    coverUrl: string
    operation: string
  }
  PUBLISH_WORK_TO_H5: { info: { title: string; desc: string; img: string } }
  /**
   * The callback gets no arguments, so it can signal completion but doesn't deliver the share
   * info.
   */
  ASYNC_GET_PROJECT_SHARE_INFO: { callback: () => void }
  ASYNC_INITIAL_CLOUD_DB_DATA: undefined
  ASYNC_INITIAL_CLOUD_DB_WIDGET: undefined
  ASYNC_UPDATE_CLOUD_DATABASE_FIELDS: {
    widgetId: string
    fields: readonly LocalDocumentItem[]
  } & ForBlock
  ASYNC_FETCH_CLOUD_DATABASE_FIELDS: { widgetId: string }
  ASYNC_REVERT_HISTORY_VERSION: { archiveId: string }
}

export interface VariableTasks {
  /**
   * A full payload joins scope, data and extras, as in `{ variableType, id, screenId, name,
   * defaultValue, setBlockValue, isEmitOT }`. The sender supplies `id`, so it must be made before
   * the task is sent.
   */
  ASYNC_ADD_PRIMITIVE_VARIABLE: InScope<'variableType'> & NewVariable
  ASYNC_ADD_ARRAY_VARIABLE: InScope<'arrayType'> & NewVariable
  ASYNC_ADD_OBJECT_VARIABLE: InScope<'scopeType'> & NewVariable
  ASYNC_DELETE_PRIMITIVE_VARIABLE: InScope<'variableType'> & Emit
  ASYNC_DELETE_ARRAY_VARIABLE: InScope<'arrayType'> & Emit
  ASYNC_DELETE_OBJECT_VARIABLE: InScope<'scopeType'> & Emit
  /**
   * `VariableProperty` also allows the key 'value', for which `ProjectActions` has no counterpart;
   * it has only name and default value.
   */
  ASYNC_UPDATE_PRIMITIVE_VARIABLE_PROPERTY: InScope<'variableType'> & VariableProperty
  ASYNC_UPDATE_ARRAY_VARIABLE_PROPERTY: InScope<'arrayType'> & VariableProperty
  ASYNC_UPDATE_OBJECT_VARIABLE_PROPERTY: InScope<'scopeType'> & VariableProperty
  ASYNC_ADD_BROADCAST: { name: string; screenId: string; index?: number } & ForBlock & Emit
  ASYNC_UPDATE_DOCUMENT_DATA: { id: string; fields: readonly LocalDocumentItem[] } & Emit
  ASYNC_OPEN_TOAST_ON_NOT_SELECT_DOCUMENT: undefined
  ASYNC_UPDATE_CLOUD_DB_DATA: { id: Id; columns: readonly CloudColumn[] } & Emit
}

export interface UserTasks {
  /**
   * `null` means that there is no user; it has to be passed, not left out.
   */
  ASYNC_SET_USER_INFO: UserInfo | null
  ASYNC_GET_COURSE_LIST: undefined
  ASYNC_GET_TEMPLATE_LIST: undefined
}

export interface CoEditTasks {
  ASYNC_UPDATE_ONLINE_COOPERATION_USER_LIST: { list: readonly CooperationUser[] }
  /**
   * Holds the focus of a single user, whereas `UPDATE_USER_FOCUS_OT_INFO_LIST` takes the whole
   * list.
   */
  ASYNC_UPDATE_USER_FOCUS_OT_INFO: { info: UserFocusInfo }
}

/**
 * `Added` ties the callback to the kind of record imported, so an image import can't be given a
 * sound callback. Both fields are optional: `fileList` may be absent, and `onSuccess` must be
 * checked before it is called.
 */
type Import<Added> = {
  /** A page's `FileList`, too. */
  fileList?: ArrayLike<File>
  /** Isn't called when every file is refused. */
  onSuccess?: (added: readonly Added[]) => void
}
/** Where one chooses many files, a notice tells of each that is refused. */
type ManyFiles = { isMultipleFiles?: boolean }

export interface ResourceTasks {
  ASYNC_IMPORT_IMAGE_TO_IMAGE_WIDGET: { widgetId: string; imageFile: ImageFileRecord }
  ASYNC_IMPORT_IMAGE_TO_RESOURCE_LIBRARY: Import<ImageFileRecord> & ManyFiles
  ASYNC_ADD_IMAGE_FROM_RESOURCE: { imageFiles: readonly ImageFileRecord[] } & Emit
  /**
   * Both ids are plain strings, so swapping them compiles. Name them with care: `oldId` is the one
   * being replaced.
   */
  ASYNC_CHANGE_IMAGE_FILE_ID: { newId: string; oldId: string } & Emit
  ASYNC_DELETE_IMAGE_FILE: { imageFileId: string } & Emit
  /**
   * `soundFile` may be left out, while the image task above requires its `imageFile`.
   */
  ASYNC_IMPORT_SOUND_TO_AUDIO_WIDGET: { widgetId: string; soundFile?: SoundFileRecord }
  ASYNC_ADD_SOUND_UPLOAD: Import<SoundFileRecord> & ManyFiles
  ASYNC_ADD_SOUND_FROM_RESOURCE: { soundFiles: readonly SoundFileRecord[] } & Emit
  ASYNC_REMOVE_SOUND: { id: string } & Emit
  /**
   * Carries the old name as well, which `RENAME_SOUND_STATE` has no place for.
   */
  ASYNC_RENAME_SOUND: { id: string; oldName: string; newName: string } & Emit
  ASYNC_CHANGE_SOUND_FILE_ID: { newId: string; oldId: string }
  /**
   * Has no `isMultipleFiles`, unlike the image and sound imports.
   */
  ASYNC_ADD_ICON_FROM_UPLOAD: Import<IconFileRecord>
  ASYNC_ADD_ICON_FROM_RESOURCE: { iconFiles: readonly IconFileRecord[] } & Emit
  ASYNC_REMOVE_ICON: { id: string } & Emit
  ASYNC_RENAME_ICON: { id: string; oldName: string; newName: string } & Emit
  ASYNC_UPLOAD_MISSING_RESOURCES: undefined
}

export interface CloudSpaceTasks {
  ASYNC_INITIAL_CLOUD_SPACE_DATA: undefined
  ASYNC_FETCH_CLOUD_SPACE_LIST: undefined
  /** Whether to show the widgets whose data source is gone. */
  ASYNC_CHECK_WIDGET_DATA_SOURCES_VALID: boolean
  ASYNC_FETCH_CLOUD_DICT_KEYS_DETAIL: { id: Id; showToast?: boolean }
  ASYNC_FETCH_CLOUD_TABLE_COLUMNS_DETAIL: { id: Id; showToast?: boolean }
  /**
   * Passes the whole `data` array for one dictionary, along with the flag for co-editors; the
   * fetching task above takes only the id.
   */
  ASYNC_UPDATE_CLOUD_DICT_KEYS_DETAIL: { id: Id; data: readonly CloudDictKey[] } & Emit
  ASYNC_UPDATE_CLOUD_TABLE_COLUMNS_DETAIL: { id: Id; columns: readonly CloudColumn[] } & Emit
  ASYNC_FETCH_CLOUD_TABLE_DATA: { id: Id }
  /**
   * The list sits under a key so that `isEmitOT` can stand beside it.
   * `UPDATE_CLOUD_SPACE_DICT_LIST` takes the bare array, so unwrap `list` before passing it on.
   */
  ASYNC_UPDATE_CLOUD_DICT_LIST: { list: readonly { id: Id; name?: string }[] } & Emit
  ASYNC_UPDATE_CLOUD_TABLE_LIST: { list: readonly CloudTable[] } & Emit
}
