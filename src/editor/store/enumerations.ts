type Values<T> = T[keyof T]

export const ProjectDialogTab = { MY_PROJECT: 0, CREATE_PROJECT: 1 } as const
export type ProjectDialogTab = Values<typeof ProjectDialogTab>

/** Where the open project's JSON came from. */
export type ProjectJsonFrom =
  | 'HOME_COURSE'
  | 'HOME_TEMPLATE'
  | 'COURSE'
  | 'TEMPLATE'
  | 'OTHER'
  | 'MY_WORK'
  | 'LOCAL_FILE'

export const ProjectSourceTag = { FREEDOM: 1, TEMPLATE: 2, COURSE: 3, LOCAL: 4 } as const
export type ProjectSourceTag = Values<typeof ProjectSourceTag>

export type DropdownType =
  | 'DYNAMIC_DROPDOWN'
  | 'IMAGE_DROPDOWN'
  | 'ICON_DROPDOWN'
  | 'ACTOR_STYLE_DROPDOWN'
  | 'SOUND_DROPDOWN'
  | 'SCREEN_DROPDOWN'

export type VariableScope = 'GLOBAL' | 'SCREEN'

export const EditPermission = { Edit: 1, ReadOnly: 2, Preview: 3 } as const
export type EditPermission = Values<typeof EditPermission>

export const UiVisibility = { Show: 0, Hide: 1, ReadOnly: 2 } as const
export type UiVisibility = Values<typeof UiVisibility>

export const ResourceLibraryMode = {
  ImageLibrary: 0,
  IconLibrary: 1,
  SoundLibrary: 2,
  ResourceLibrary: 3,
} as const
export type ResourceLibraryMode = Values<typeof ResourceLibraryMode>

/** The kind of a co-editor's focus that points at nothing. */
export const WITHOUT_FOCUS = '__WITHOUT_FOCUS__'
