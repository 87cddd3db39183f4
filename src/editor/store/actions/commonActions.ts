import type { EditPermission, ProjectDialogTab } from '../enumerations.ts'
import type {
  ConsoleMessage,
  CourseListItem,
  TemplateListItem,
  UserInfo,
  UserWidget,
} from '../records.ts'

type Fields = Readonly<Record<string, unknown>>
type Cell = { rowId: string; columnId: string }

export interface ToastInfo {
  message?: string
  type?: 'success' | 'error' | 'info'
  duration?: number
  showCloseIcon?: boolean
  showPrefixIcon?: boolean
}
export interface ConfirmDialogInfo {
  title?: string
  content?: unknown
  allowText?: string
  cancelText?: string
  onConfirm?: (() => void) | undefined
  onClose?: (() => void) | undefined
  onCancel?: (() => void) | undefined
  /** Adds a third button. */
  denyText?: string
  onDeny?: (() => void) | undefined
  cancelBtnVisible?: boolean
  confirmBtnVisible?: boolean
  isDangerous?: boolean
}
export interface FloatIcon extends Fields {
  name: string
  withClose?: boolean
  visible?: boolean
}

/** What changes the editor's surface, by action type. */
export interface CommonActions {
  UPDATE_EDIT_AREA: undefined
  UPDATE_PREVIEW_AREA: undefined
  UPDATE_EXTENSION_WIDGET_LIST: undefined
  SET_APP_LANGUAGE: { language: string }

  SHOW_COMMON_TOAST_INFO: ToastInfo
  HIDE_COMMON_TOAST_INFO: undefined
  SHOW_STAGE_TOAST: { toast: string; showIcon?: boolean }
  HIDE_STAGE_TOAST: undefined
  SHOW_IMPORT_FAIL_TOAST: { importFailResults: readonly unknown[]; fileType: string }
  HIDE_IMPORT_FAIL_TOAST: undefined

  SET_USER_INFO: UserInfo | null
  SET_FETCH_USER_INFO_DONE: undefined

  OPEN_CONFIRM_DIALOG: ConfirmDialogInfo
  CLOSE_CONFIRM_DIALOG: undefined
  OPEN_ICON_LIB_DIALOG: Fields
  CLOSE_ICON_LIB_DIALOG: undefined
  OPEN_RICH_TEXT_EDITOR_DIALOG: { content: string; onConfirm: (content: string) => void }
  CLOSE_RICH_TEXT_EDITOR_DIALOG: undefined
  SHOW_GRID_DIALOG: Fields
  HIDE_GRID_DIALOG: undefined
  SHOW_TABLE_DATA_DIALOG: Fields
  HIDE_TABLE_DATA_DIALOG: undefined
  SHOW_CREATE_TABLE_DATA_DIALOG: { widgetId: string }
  HIDE_CREATE_TABLE_DATA_DIALOG: undefined
  OPEN_PROJECT_DIALOG: { selected: ProjectDialogTab }
  CLOSE_PROJECT_DIALOG: undefined
  OPEN_SIGN_IN_DIALOG: { onSuccess?: (() => void) | undefined }
  CLOSE_SIGN_IN_DIALOG: undefined
  SHOW_CLOUD_DB_PUBLISH_DIALOG: { visible: boolean; type: string; callback: () => void }
  SET_BLOCK_IMAGE_DIALOG_INFO: { visible: boolean; imgSrc: string }
  TOGGLE_SLIDER_IMAGE_DIALOG: Fields
  TOGGLE_SWITCH_IMAGE_DIALOG: Fields
  SET_PROJECT_SAVE_PROMPT: { visible: boolean; openFrom: string }
  SHOW_HISTORY_DIALOG: boolean
  SHOW_RELEASE_INFO_DIALOG: boolean
  SHOW_CLOUD_DB_MANAGER_DIALOG: boolean
  SET_COURSE_DIALOG_VISIBLE: boolean

  SET_PROJECT_MODIFIED: boolean
  SET_PROJECT_SAVING: boolean
  SET_PROJECT_SAVE_PROGRESS_DIALOG: boolean
  SET_PROJECT_OPEN_FINISHED: boolean
  SET_COLL_AUTO_SAVE: boolean
  SET_PROJECT_SAVE_PROGRESS: number
  SET_PROJECT_LAST_SAVED_TIME: number | undefined
  SET_PROJECT_EDIT_PERMISSION: EditPermission
  SET_HISTORY_ARCHIVE_ID: string

  APPEND_MESSAGE_TO_CONSOLE: ConsoleMessage
  CLEAR_CONSOLE_MESSAGE: undefined
  SET_CONSOLE_HEIGHT: number

  SET_ACTOR_DRAGGING: boolean
  SET_STAGE_RULER_VISIBLE: boolean
  SET_STAGE_VISIBLE: boolean
  SET_IS_HOVER_BLOCK_AREA: boolean
  SET_BLOCKY_TOOLBOX_PINED: boolean
  SET_WIDGET_ATTRIBUTE_VISIBLE: boolean
  SET_WIDGET_MALL_VISIBLE: boolean
  SET_IS_OFF_LINE: boolean
  SET_STAGE_WIDTH: number
  SET_STAGE_SCALE: number
  SET_RIGHT_SIDE_ACTIVE_MENU: unknown

  SET_GRID_COPIED_CONTENT: Cell
  SET_GRID_SELECTED_CONTENT: Cell
  SET_GRID_EDITING_HEADER: { columnId: string }
  SET_GRID_ERROR_HEADERS: { columnIds: readonly string[] }
  SET_GRID_ANIMATION_HEADERS: { columnIds: readonly string[] }
  SET_GRID_ERROR_CELL: { errorCells: Fields }
  SET_GRID_COLUMN_CUSTOM_WIDTH: boolean

  REPLACE_MY_EXTENSION_WIDGETS: { widgets: readonly UserWidget[] }
  ADD_MY_EXTENSION_WIDGETS: { widgets: readonly UserWidget[] }
  REMOVE_MY_EXTENSION_WIDGETS: { widgetTypes: readonly string[] }
  SET_TEMPLATE_LIST: readonly TemplateListItem[]
  SET_COURSE_LIST: readonly CourseListItem[]

  ADD_FLOAT_ICON: FloatIcon
  REMOVE_FLOAT_ICON: string
  REPLACE_FLOAT_ICON: { name: string; icon: FloatIcon }
  SET_FLOAT_ICON_VISIBLE_STATUS: { name: string; visible: boolean }
}
