// Texts and numbers that stand in stored works: none of them can change.

/** The `type` of a widget or screen record, and the beginning of its id. */
export const WidgetType = {
  /** Marks every element that draws a widget, in `data-role`. */
  WIDGET: 'WIDGET',

  TEXT_WIDGET: 'TEXT_WIDGET',
  /** The button of older works: five fixed heights. */
  BUTTON_WIDGET: 'BUTTON_WIDGET',
  NEW_BUTTON_WIDGET: 'NEW_BUTTON_WIDGET',
  INPUT_WIDGET: 'INPUT_WIDGET',
  IMAGE_WIDGET: 'IMAGE_WIDGET',
  RADIO_WIDGET: 'RADIO_WIDGET',
  CHECKBOX_WIDGET: 'CHECKBOX_WIDGET',
  WEB_VIEW_WIDGET: 'WEB_VIEW_WIDGET',
  SWITCH_WIDGET: 'SWITCH_WIDGET',
  SLIDER_WIDGET: 'SLIDER_WIDGET',
  /** The list viewer of older works. */
  LIST_VIEWER_WIDGET: 'LIST_VIEWER_WIDGET',
  /** Its data source may be a cloud table too. */
  NEW_LIST_VIEWER_WIDGET: 'NEW_LIST_VIEWER_WIDGET',
  CANVAS_WIDGET: 'CANVAS_WIDGET',
  BRUSH_WIDGET: 'BRUSH_WIDGET',
  ACTOR_WIDGET: 'ACTOR_WIDGET',
  DATE_PICKER_WIDGET: 'DATE_PICKER_WIDGET',
  TIME_PICKER_WIDGET: 'TIME_PICKER_WIDGET',

  // These have no view.
  CAMERA_WIDGET: 'CAMERA_WIDGET',
  AUDIO_WIDGET: 'AUDIO_WIDGET',
  GYROSCOPE_WIDGET: 'GYROSCOPE_WIDGET',
  VOLUME_SENSOR_WIDGET: 'VOLUME_SENSOR_WIDGET',
  TIMER_WIDGET: 'TIMER_WIDGET',
  HTTP_CLIENT_WIDGET: 'HTTP_CLIENT_WIDGET',
  CLOUD_ROOM_WIDGET: 'CLOUD_ROOM_WIDGET',
  /** The local storage of older works. */
  LOCAL_STORAGE_WIDGET: 'LOCAL_STORAGE_WIDGET',
  NEW_LOCAL_STORAGE_WIDGET: 'NEW_LOCAL_STORAGE_WIDGET',
  CLOUD_STORAGE_WIDGET: 'CLOUD_STORAGE_WIDGET',
  CLOUD_SPACE_DICT_WIDGET: 'CLOUD_SPACE_DICT_WIDGET',
  /** A table kept on the phone. */
  DATABASE_WIDGET: 'DATABASE_WIDGET',
  /** The cloud database of older works. */
  CLOUD_DB_WIDGET: 'CLOUD_DB_WIDGET',
  CLOUD_SPACE_TABLE_WIDGET: 'CLOUD_SPACE_TABLE_WIDGET',
  TABLE_DATA_WIDGET: 'TABLE_DATA_WIDGET',

  SCREEN: 'SCREEN',
} as const
export type WidgetType = (typeof WidgetType)[keyof typeof WidgetType]

/** The widgets that a canvas holds. */
export const CANVAS_CHILD_TYPES: readonly string[] = [
  WidgetType.BRUSH_WIDGET,
  WidgetType.ACTOR_WIDGET,
]

/** The `sizeType` of radio, check-box, input and switch widgets. */
export const WidgetSize = { SMALL: 'SMALL', MEDIUM: 'MEDIUM', LARGE: 'LARGE' } as const
export type WidgetSize = (typeof WidgetSize)[keyof typeof WidgetSize]

/** In which directions a text widget grows with its text. */
export const SizeAdaptiveMode = { FIXED: 0, AUTO_WIDTH: 1, AUTO_HEIGHT: 2, AUTO_ALL: 3 } as const
export type SizeAdaptiveMode = (typeof SizeAdaptiveMode)[keyof typeof SizeAdaptiveMode]

/** How the editor's handles scale a widget. */
export const ScaleMode = { DEFAULT: 'DEFAULT', PROPORTIONAL: 'PROPORTIONAL' } as const
export type ScaleMode = (typeof ScaleMode)[keyof typeof ScaleMode]

/** The row layouts of the list viewers. */
export const ListViewerTemplate = {
  ONLY_TITLE: 'ONLY_TITLE',
  TITLE_AND_SUBTITLE: 'TITLE_AND_SUBTITLE',
  IMAGE_TITLE_AND_SUBTITLE: 'IMAGE_TITLE_AND_SUBTITLE',
  AVATAR_AND_TITLE_SUBTITLE: 'AVATAR_AND_TITLE_SUBTITLE',
  IMAGE_AND_TITLE_DESC: 'IMAGE_AND_TITLE_DESC',
  AVATAR_TITLE_SUBTITLE_AND_IMAGE_DESC: 'AVATAR_TITLE_SUBTITLE_AND_IMAGE_DESC',
  IMAGE_AND_AVATAR_TITLE_SUBTITLE_AND_DESC: 'IMAGE_AND_AVATAR_TITLE_SUBTITLE_AND_DESC',
} as const
export type ListViewerTemplate = (typeof ListViewerTemplate)[keyof typeof ListViewerTemplate]

/** How image widgets and the backgrounds of screens fill their box. */
export const ResizeMode = { CONTAIN: 'contain', COVER: 'cover', STRETCH: 'stretch' } as const
export type ResizeMode = (typeof ResizeMode)[keyof typeof ResizeMode]

/** Where buttons, inputs and switches take their look from. */
export const BackgroundMode = { TEMPLATE: 'TEMPLATE', IMAGE: 'IMAGE' } as const
export type BackgroundMode = (typeof BackgroundMode)[keyof typeof BackgroundMode]

/** How buttons, inputs and switches fill their box with a background image. */
export const ImageResizeMode = { CONTAIN: 'contain', STRETCH: 'stretch' } as const
export type ImageResizeMode = (typeof ImageResizeMode)[keyof typeof ImageResizeMode]

export const TextAlign = { CENTER: 'center', LEFT: 'left', RIGHT: 'right' } as const
export type TextAlign = (typeof TextAlign)[keyof typeof TextAlign]

/** The editor's `data-click-type`: only elements with `CLICK` are edited in place. */
export const ClickType = { NONE: 'NONE', DRAG: 'DRAG', CLICK: 'CLICK' } as const
export type ClickType = (typeof ClickType)[keyof typeof ClickType]

export const SaveKind = { ByUser: 1, AutoSave: 2 } as const
export type SaveKind = (typeof SaveKind)[keyof typeof SaveKind]

/** The `cloudDictId` or `cloudTableId` of a widget that is bound to nothing. */
export const NO_CLOUD_ID = 0

/** The service's answer for a dictionary or table that is gone. */
export const DB_NOT_EXIST = 'DB_NOT_EXIST'

/** What programs pass for a widget, key or column that the author removed after choosing it. */
export const DROPDOWN_PLACEHOLDER_OPTION_VALUE = 'DROPDOWN_PLACEHOLDER_OPTION_VALUE'

/** The ids of an actor's actions begin with it. */
export const ACTOR_ACTION_ID_PREFIX = 'ACTOR_ACTION'

/** The editor's project id until the project is saved for the first time. */
export const DEFAULT_PROJECT_ID = 'PROJECT'

export const MIN_WIDTH = 0
export const MIN_HEIGHT = 0
export const MAX_WIDTH = Infinity
export const MAX_HEIGHT = Infinity

export const MIN_FONT_SIZE = 12
export const MAX_FONT_SIZE = Infinity

export const MIN_OPACITY = 0
export const MAX_OPACITY = 100

export const TEXT_MIN_WIDTH = 40
export const TEXT_MIN_HEIGHT = 40
export const TEXT_MAX_WIDTH = MAX_WIDTH
export const TEXT_MAX_HEIGHT = MAX_HEIGHT

export const SCREEN_WIDTH = 360
export const SCREEN_HEIGHT = 640
export const SCREEN_BACKGROUND_COLOR = '#ffffffff'
export const MAX_SCREEN_WIDTH = 10 * SCREEN_WIDTH
export const MAX_SCREEN_HEIGHT = 10 * SCREEN_HEIGHT

/** On the root element of every visible widget, for the editor's selection. */
export const SELECTABLE_CLASS_NAME = 'tovi-selectable'
