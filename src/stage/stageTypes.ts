export const StageNodeType = {
  Actor: 'actor',
  Scene: 'scene',
  Background: 'background',
  ActorDialog: 'actor_dialog',
} as const

export const WrapperType = { ActorWrapper: 'actor_wrapper' } as const

/** ALL turns the picture, LEFT_RIGHT only mirrors it while it faces left, NONE does neither. */
export const RotationType = { ALL: 0, LEFT_RIGHT: 1, NONE: 2 } as const
export type RotationType = (typeof RotationType)[keyof typeof RotationType]

export const VariationType = { TO: 'to', FROM: 'from', FROM_TO: 'from_to' } as const

/** Bits: an edge test answers with the sum of the edges it found. */
export const StageEdge = { RIGHT: 8, LEFT: 4, TOP: 2, BOTTOM: 1 } as const
export type StageEdge = (typeof StageEdge)[keyof typeof StageEdge]

/** The picture's box reaches the edge, or lies wholly beyond it. */
export type EdgeRelation = 'collision' | 'overstep'

export const AdaptionMode = { CONTAIN: 'contain', COVER: 'cover', STRETCH: 'stretch' } as const
export type AdaptionMode = (typeof AdaptionMode)[keyof typeof AdaptionMode]

export const EditorButtonType = {
  SCALE_BTN: 'scale_btn',
  ROTATE_BTN: 'rotate_btn',
  MENU_BTN: 'menu_btn',
  ROTATION_CENTER: 'rotation_center',
  BORDER_LINE: 'border_line',
} as const

export const ActorDialogType = { THINKING: 'thinking', SAYING: 'saying' } as const
export type ActorDialogType = (typeof ActorDialogType)[keyof typeof ActorDialogType]

export const PlayableType = { Actor: 'actor', Video: 'video' } as const

export const CameraStatus = { TURNING_ON: 0, IS_TURNED_ON: 1, TURN_OFF: 2 } as const

/** The order of the component layers above the scenes. */
export const ComponentZIndex = {
  COOPERATION_CONTAINER: 1,
  BORDER_BOX: 2,
  EDITOR: 3,
  GRID: 4,
  DRAGGABLE_CONTAINER: 5,
  VOICE_DIALOG: 6,
  STAGE_DIALOG: 7,
  SELECTION_DIALOG: 8,
  TRANSLATE_DIALOG: 9,
} as const

/** The order inside the components' container of a scene, and that container's place there. */
export const SceneChildZIndex = { CAMERA: 0, PLAYABLE_CONTAINER: 1 } as const
export const SCENE_CHILDREN_CONTAINER_INDEX = 1

export const DEFAULT_TEXT_STYLE = {
  fontSize: 20,
  fontFamily: 'PingFangSC-Medium',
  fill: 0xc1c3c4,
} as const

export const PhysicsBodyType = { NORMAL: 0, ELASTIC: 1 } as const
export type PhysicsBodyType = (typeof PhysicsBodyType)[keyof typeof PhysicsBodyType]

/** How the next scene comes. */
export const TransitionType = {
  NONE: 'none',
  SLIDE_UP: 'slide_up',
  SLIDE_DOWN: 'slide_down',
  SLIDE_LEFT: 'slide_left',
  SLIDE_RIGHT: 'slide_right',
  BOUNCE_UP: 'bounce_up',
  BOUNCE_DOWN: 'bounce_down',
  BOUNCE_LEFT: 'bounce_left',
  BOUNCE_RIGHT: 'bounce_right',
  FADE_IN_OUT: 'fade_in_out',
  DISTORT: 'distort',
} as const
export type TransitionType = (typeof TransitionType)[keyof typeof TransitionType]

export const VoiceType = { RECORDING: 0, RECOGNITION: 1 } as const
export type VoiceType = (typeof VoiceType)[keyof typeof VoiceType]

export const TranslateTextType = { origin: 0, translation: 1 } as const
export type TranslateTextType = (typeof TranslateTextType)[keyof typeof TranslateTextType]

export const DataWidgetType = { VARIABLE: 'variable', LIST: 'list' } as const

/** Whether a list monitor has values to show. */
export const ListStatus = { BLANK: 0, NON_BLANK: 1 } as const
export type ListStatus = (typeof ListStatus)[keyof typeof ListStatus]

/** Of the rows, in turn; also the ids of their textures. */
export const ListItemShade = { LIGHT: 'list_item_light', DEEP: 'list_item_deep' } as const
export type ListItemShade = (typeof ListItemShade)[keyof typeof ListItemShade]

export const VariableTheme = { DEFAULT: 0, DEFAULT_WITH_ICON: 1, ICON: 2, PLAIN_TEXT: 3 } as const
export type VariableTheme = (typeof VariableTheme)[keyof typeof VariableTheme]
