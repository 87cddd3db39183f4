// Pages around the editor know these by name.
type Values<T> = T[keyof T]

/** These pages also look up the name of a number. */
const numbers = <const Members extends Record<string, number>>(members: Members): Members => ({
  ...Object.fromEntries(Object.entries(members).map(([name, value]) => [value, name])),
  ...members,
})

/**
 * Each name serves as both key and value: texts('GLOBAL', 'SCREEN') gives { GLOBAL: 'GLOBAL',
 * SCREEN: 'SCREEN' }. Object.fromEntries forgets the single names, so the cast restores them;
 * without it Values would yield no union of exact texts.
 */
const texts = <const Names extends readonly string[]>(...names: Names) =>
  Object.fromEntries(names.map((name) => [name, name])) as { [Name in Names[number]]: Name }

/**
 * At run time this also holds the keys 0 and 1, so ProjectDialogTab[0] is 'MY_PROJECT'. The type
 * lists the names alone, and a loop over the entries meets both directions.
 */
export const ProjectDialogTab = numbers({ MY_PROJECT: 0, CREATE_PROJECT: 1 })
export type ProjectDialogTab = Values<typeof ProjectDialogTab>

/** Where the open project's JSON came from. */
export const ProjectJsonFrom = texts(
  'HOME_COURSE',
  'HOME_TEMPLATE',
  'COURSE',
  'TEMPLATE',
  'OTHER',
  'MY_WORK',
  'LOCAL_FILE',
)
export type ProjectJsonFrom = Values<typeof ProjectJsonFrom>

export const ProjectSourceTag = numbers({ FREEDOM: 1, TEMPLATE: 2, COURSE: 3, LOCAL: 4 })
export type ProjectSourceTag = Values<typeof ProjectSourceTag>

export const DropdownType = texts(
  'DYNAMIC_DROPDOWN',
  'IMAGE_DROPDOWN',
  'ICON_DROPDOWN',
  'ACTOR_STYLE_DROPDOWN',
  'SOUND_DROPDOWN',
  'SCREEN_DROPDOWN',
)
export type DropdownType = Values<typeof DropdownType>

export const VariableScope = texts('GLOBAL', 'SCREEN')
export type VariableScope = Values<typeof VariableScope>

export const EditPermission = numbers({ Edit: 1, ReadOnly: 2, Preview: 3 })
export type EditPermission = Values<typeof EditPermission>

/**
 * Show is 0 and therefore falsy, so compare with the member instead of testing for truth. The
 * numbers 1 and 2 also occur in EditPermission, where 1 means Edit and not Hide; the compiler
 * accepts either there.
 */
export const UiVisibility = numbers({ Show: 0, Hide: 1, ReadOnly: 2 })
export type UiVisibility = Values<typeof UiVisibility>

export const ResourceLibraryMode = numbers({
  ImageLibrary: 0,
  IconLibrary: 1,
  SoundLibrary: 2,
  ResourceLibrary: 3,
})
export type ResourceLibraryMode = Values<typeof ResourceLibraryMode>

/** The kind of a co-editor's focus that points at nothing. */
export const WITHOUT_FOCUS = '__WITHOUT_FOCUS__'
