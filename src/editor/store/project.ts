/*
 * Holds the project open in the editor and answers project actions with a new state; content,
 * playing, packaging and dialogs share one record. What belongs to the whole work sits in the
 * global lists, and what belongs to a screen sits in that screen's record, reached by its id
 * through changeScreen. variableCases builds the same three operations for each kind of variable,
 * and the reducer maps actions onto them. Widgets appear here only as ids. The current screen is
 * kept as a position and not as an id, which is why moving a screen has to work it out anew.
 */
import { List } from 'immutable'

import { deepCopy } from '#base/deepValues.ts'
import { PROJECT_VERSION } from '#work/migrateWidgets.ts'
import type { Position } from '#work/records.ts'
import { DEFAULT_PROJECT_ID } from '#work/widgetTypes.ts'

import type {
  LoadedProject,
  PackageInfo,
  ProjectActions,
  ProjectShareInfo,
} from './actions/projectActions.ts'
import { type ProjectJsonFrom, ProjectSourceTag, type VariableScope } from './enumerations.ts'
import type { ProjectScreen, ProjectSource, VariableRecord } from './records.ts'
import { changeById, setField } from './setField.ts'
import { createSliceReducer } from './sliceReducer.ts'

/**
 * The state's type is read off this object, so the casts matter: a bare null or an empty list
 * would give a type too narrow for later values. The index -1 stands until a screen is chosen, and
 * a List reads it as its last item.
 */
const initialState = {
  currentScreenIndex: -1,
  id: DEFAULT_PROJECT_ID,
  kzbUrl: '',
  jsonFrom: 'OTHER' as ProjectJsonFrom,
  title: '新的作品',
  version: PROJECT_VERSION,
  playing: false,
  playedAt: 0,
  screens: List<ProjectScreen>(),
  selectedWidgetId: undefined as string | undefined,
  contextMenuInfo: { position: { x: 0, y: 0 } as Position, visible: false, widgetId: '' },
  styleDialog: { visible: false, actorId: '', onSelect: undefined } as {
    visible: boolean
    actorId: string
    onSelect?: ((styleId: string) => void) | undefined
  },
  apiToken: null as string | null,
  focusedWorkspaceArea: null as unknown,
  globalVariableList: [] as readonly VariableRecord[],
  globalArrayList: [] as readonly VariableRecord[],
  globalObjectList: [] as readonly VariableRecord[],
  isPackaging: false,
  packageProgress: 0,
  packageTaskLabel: null as string | null,
  packageUrl: null as string | null,
  packageProgressVisible: false,
  packageDialogVisible: false,
  packageQrCodeVisible: false,
  packageCompleteVisible: true,
  packageInfo: {
    apkName: '',
    apkIcon: '',
    apkSplash: '',
    packLabel: '',
    isCancel: false,
  } as PackageInfo,
  projectShareInfo: { title: '', desc: '', img: '' } as ProjectShareInfo,
  projectSource: { tag: ProjectSourceTag.FREEDOM, id: '' } as ProjectSource,
  globalWidgetIds: [] as readonly string[],
}
type ProjectState = Readonly<typeof initialState>

/**
 * For actions whose whole payload is the new value of one field. Payloads that wrap the value in
 * an object need a case of their own.
 */
const set =
  <Key extends keyof ProjectState>(key: Key) =>
  (state: ProjectState, value: ProjectState[Key]) =>
    setField(state, key, value)

/**
 * All changes to a single screen go through here. The change must return a new screen and leave
 * the given one alone, because earlier states still hold it.
 */
const changeScreen = (
  state: ProjectState,
  screenId: string | undefined,
  change: (screen: ProjectScreen) => ProjectScreen,
) => setField(state, 'screens', changeById(state.screens, screenId, change))

/** A position counts from the end when it is negative. */
const insert = <T>(list: readonly T[], item: T, index: number) =>
  List(list).insert(index, item).toArray()

/**
 * A missing flag counts as visible, so senders need to pass it only for invisible widgets.
 */
const widgetList = (isInvisible = false) => (isInvisible ? 'invisibleWidgetIds' : 'widgetIds')

/** Variables, lists and dictionaries follow the same rules, each kind in lists of its own. */
function variableCases(
  globalKey: 'globalVariableList' | 'globalArrayList' | 'globalObjectList',
  screenKey: 'primitiveVariables' | 'arrayVariables' | 'objectVariables',
) {
  type InScope = { id: string; screenId?: string | undefined }
  type Change = (list: readonly VariableRecord[]) => readonly VariableRecord[]

  const changeOnScreen = (state: ProjectState, screenId: string | undefined, change: Change) =>
    changeScreen(state, screenId, (screen) =>
      setField(screen, screenKey, change(screen[screenKey])),
    )
  // Only 'GLOBAL' picks the project's list, and screenId is then ignored. Any other scope needs a
  // screenId that names the screen to change.
  const changeList = (
    state: ProjectState,
    scope: VariableScope,
    screenId: string | undefined,
    change: Change,
  ) =>
    scope === 'GLOBAL'
      ? setField(state, globalKey, change(state[globalKey]))
      : changeOnScreen(state, screenId, change)

  return {
    add: (
      state: ProjectState,
      scope: VariableScope,
      given: InScope & { name: string; defaultValue: unknown; index?: number },
    ) => {
      // Without an index the new variable goes to the front. With -1 it lands before the last one:
      // x put into [a, b] gives [a, x, b].
      const { id, name, defaultValue, screenId, index = 0 } = given
      // A new variable starts with its default as its current value. For a list or dictionary both
      // fields hold the same object, so neither may be changed in place.
      const variable = { id, name, defaultValue, value: defaultValue }
      return changeList(state, scope, screenId, (list) => insert(list, variable, index))
    },
    remove: (state: ProjectState, scope: VariableScope, { id, screenId }: InScope) =>
      changeList(state, scope, screenId, (list) => list.filter((variable) => variable.id !== id)),
    /** A global variable that isn't there is looked for on the screen. */
    change: (
      state: ProjectState,
      scope: VariableScope,
      { id, screenId }: InScope,
      fields: Partial<VariableRecord>,
    ) => {
      // changeById works on a List while the records keep plain arrays, hence the way there and
      // back. Fields that aren't given keep their old values.
      const change: Change = (list) =>
        changeById(List(list), id, (old) => ({ ...old, ...fields })).toArray()
      // With the scope 'GLOBAL' and an id missing from the global list, the change goes to the
      // screen named by screenId. add and remove have no such detour and take the scope as given.
      const isGlobal = scope === 'GLOBAL' && state[globalKey].some((variable) => variable.id === id)
      return changeList(state, isGlobal ? 'GLOBAL' : 'SCREEN', screenId, change)
    },
  }
}
const primitives = variableCases('globalVariableList', 'primitiveVariables')
const arrays = variableCases('globalArrayList', 'arrayVariables')
const objects = variableCases('globalObjectList', 'objectVariables')

/**
 * A new default also overwrites the current value, so the two agree again after the edit.
 */
const newDefault = (defaultValue: unknown) => ({ defaultValue, value: defaultValue })

export const projectReducer = createSliceReducer<ProjectState, ProjectActions>(() => initialState, {
  // The scope has a different name for each kind, variableType, arrayType or scopeType, so each
  // case hands it over separately.
  ADD_PRIMITIVE_VARIABLE: (state, given) => primitives.add(state, given.variableType, given),
  ADD_ARRAY_VARIABLE: (state, given) => arrays.add(state, given.arrayType, given),
  ADD_OBJECT_VARIABLE: (state, given) => objects.add(state, given.scopeType, given),
  DELETE_PRIMITIVE_VARIABLE: (state, given) => primitives.remove(state, given.variableType, given),
  DELETE_ARRAY_VARIABLE: (state, given) => arrays.remove(state, given.arrayType, given),
  DELETE_OBJECT_VARIABLE: (state, given) => objects.remove(state, given.scopeType, given),
  // The name is split off because it is the field to write; the rest only says where the variable
  // is. Its value and its default stay as they were.
  SET_PRIMITIVE_VARIABLE_NAME: (state, { name, ...given }) =>
    primitives.change(state, given.variableType, given, { name }),
  SET_ARRAY_VARIABLE_NAME: (state, { name, ...given }) =>
    arrays.change(state, given.arrayType, given, { name }),
  SET_OBJECT_VARIABLE_NAME: (state, { name, ...given }) =>
    objects.change(state, given.scopeType, given, { name }),
  SET_PRIMITIVE_VARIABLE_DEFAULT_VALUE: (state, { defaultValue, ...given }) =>
    primitives.change(state, given.variableType, given, newDefault(defaultValue)),
  SET_ARRAY_VARIABLE_DEFAULT_VALUE: (state, { defaultValue, ...given }) =>
    arrays.change(state, given.arrayType, given, newDefault(defaultValue)),
  SET_OBJECT_VARIABLE_DEFAULT_VALUE: (state, { defaultValue, ...given }) =>
    objects.change(state, given.scopeType, given, newDefault(defaultValue)),

  // Broadcasts are bare names without ids. Like variables, they go to the front unless an index is
  // given.
  ADD_BROADCAST: (state, { name, screenId, index = 0 }) =>
    changeScreen(state, screenId, (screen) =>
      setField(screen, 'broadcasts', insert(screen.broadcasts, name, index)),
    ),
  // The name is the only key, so every broadcast of that name on the screen goes, duplicates
  // included.
  DELETE_BROADCAST: (state, { name, screenId }) =>
    changeScreen(state, screenId, (screen) =>
      setField(
        screen,
        'broadcasts',
        screen.broadcasts.filter((other) => other !== name),
      ),
    ),

  // Without an index the screen goes to the end, as the default is the current count. The copy is
  // shallow: the lists inside are still shared with the sender's object.
  ADD_PROJECT_SCREEN: (state, { screen, index = state.screens.size }) =>
    setField(state, 'screens', state.screens.insert(index, { ...screen })),
  // The check for a missing screen is needed: a List takes -1 as its last position, so deleting at
  // -1 would remove the last screen.
  DELETE_PROJECT_SCREEN: (state, { screenId }) => {
    const index = state.screens.findIndex(({ id }) => id === screenId)
    return index < 0 ? state : setField(state, 'screens', state.screens.delete(index))
  },
  // Keeps the same screen current wherever it ends up. With screens A, B, C and A current, moving
  // from 0 to 2 gives B, C, A, and the current index becomes 2.
  MOVE_PROJECT_SCREEN: (state, { from, to }) => {
    const { screens, currentScreenIndex } = state
    const moved = screens.get(from)
    // The index -1 yields the last screen here, so after a move it turns into a real position. If
    // either screen isn't found, as in an empty project, nothing changes.
    const current = screens.get(currentScreenIndex)
    if (!moved || !current) return state
    // The position to counts in the list from which the screen has already been taken, not in the
    // old one.
    const sorted = screens.delete(from).insert(to, moved)
    return { ...state, screens: sorted, currentScreenIndex: sorted.indexOf(current) }
  },
  SORT_PROJECT_SCREEN: (state, { screens }) => setField(state, 'screens', screens),
  UPDATE_PROJECT_SCREEN_TITLE: (state, { screenId, title }) =>
    changeScreen(state, screenId, (screen) => setField(screen, 'title', title)),
  // The key is known only when the action arrives, so the casts take the place of the compiler's
  // check. The sender has to pair the key with a value of the right kind.
  UPDATE_PROJECT_SCREEN_COMMON_ATTRIBUTE: (state, { screenId, key, value }) =>
    changeScreen(state, screenId, (screen) =>
      setField(screen, key as keyof ProjectScreen, value as never),
    ),
  UPDATE_PROJECT_SCREEN_SNAPSHOT: (state, { screenId, snapshot }) =>
    changeScreen(state, screenId, (screen) => setField(screen, 'snapshot', snapshot)),
  SET_PROJECT_CURRENT_SCREEN_INDEX: set('currentScreenIndex'),

  // A screen may lack invisibleWidgetIds altogether, so the first invisible widget starts the
  // list.
  ADD_PROJECT_WIDGET: (state, { screenId, widgetId, isInvisibleWidget }) => {
    const key = widgetList(isInvisibleWidget)
    return changeScreen(state, screenId, (screen) => ({
      ...screen,
      [key]: [...(screen[key] ?? []), widgetId],
    }))
  },
  // Nothing happens for an unknown screen, and the selection stays too. Otherwise the widget is
  // first unselected and then taken off the list, both in one new state, so no subscriber sees a
  // selected widget that has just left its screen.
  REMOVE_PROJECT_WIDGET: (state, { screenId, widgetId, isInvisibleWidget }) => {
    if (!state.screens.some(({ id }) => id === screenId)) return state
    const key = widgetList(isInvisibleWidget)
    return changeScreen(unselect(state, widgetId), screenId, (screen) =>
      setField(
        screen,
        key,
        (screen[key] ?? []).filter((id) => id !== widgetId),
      ),
    )
  },
  ADD_PROJECT_GLOBAL_WIDGET: (state, { widgetId }) =>
    setField(state, 'globalWidgetIds', [...state.globalWidgetIds, widgetId]),
  REMOVE_PROJECT_GLOBAL_WIDGET: (state, { widgetId }) =>
    setField(
      unselect(state, widgetId),
      'globalWidgetIds',
      state.globalWidgetIds.filter((id) => id !== widgetId),
    ),
  // The given ids replace the list as a whole, so they must name all the widgets of that kind on
  // the screen; one left out is gone from it.
  SORT_PROJECT_SCREEN_WIDGET_IDS: (state, { screenId, widgetIds, isInvisibleWidget }) =>
    changeScreen(state, screenId, (screen) =>
      setField(screen, widgetList(isInvisibleWidget), [...widgetIds]),
    ),
  SORT_PROJECT_GLOBAL_WIDGET_IDS: (state, { widgetIds }) =>
    setField(state, 'globalWidgetIds', widgetIds),
  SELECT_PROJECT_WIDGET: (state, { widgetId }) => setField(state, 'selectedWidgetId', widgetId),

  // Puts a loaded project in place of the open one. Selection, current screen and playing are
  // reset, since they refer to the old screens. The satisfies clause makes the compiler ask for
  // every key of LoadedProject, so a key added there can't be forgotten here. The id, the source
  // and the packaging fields are not touched; REPLACE_PROJECT_ID sets the id.
  REPLACE_PROJECT: (state, { project }) => ({
    ...state,
    selectedWidgetId: undefined,
    currentScreenIndex: -1,
    playing: false,
    // What isn't here stays as it was in the project before.
    ...({
      screens: List(project.screens.map((screen) => ({ ...screen }))),
      title: project.title,
      globalVariableList: deepCopy(project.globalVariableList),
      globalArrayList: deepCopy(project.globalArrayList),
      globalObjectList: deepCopy(project.globalObjectList),
      globalWidgetIds: deepCopy(project.globalWidgetIds),
    } satisfies Record<keyof LoadedProject, unknown>),
  }),
  REPLACE_PROJECT_ID: (state, { projectId }) => setField(state, 'id', projectId),
  // Goes further than REPLACE_PROJECT: the id, the token, the packaging fields and the dialogs
  // return to their start as well. It hands out the shared initial object itself, so nobody may
  // write into the state.
  CLEAR_PROJECT: () => initialState,
  CHANGE_PROJECT_TITLE: (state, { title }) => setField(state, 'title', title),
  SET_PROJECT_API_TOKEN: (state, { token }) => setField(state, 'apiToken', token),
  UPDATE_PROJECT_KZB_URL: (state, { kzbUrl }) => setField(state, 'kzbUrl', kzbUrl),
  SET_PROJECT_JSON_FROM: set('jsonFrom'),
  SET_PROJECT_SOURCE: set('projectSource'),
  // Merged, so a sender may give only the title and keep the description and the picture.
  SET_PROJECT_SHARE_INFO: (state, info) =>
    setField(state, 'projectShareInfo', { ...state.projectShareInfo, ...info }),
  // The time makes each start distinct, even when playing was already true. Stopping leaves it in
  // place, so it tells of the last start.
  START_PLAYING_PROJECT: (state) => ({ ...state, playing: true, playedAt: Date.now() }),
  STOP_PLAYING_PROJECT: (state) => setField(state, 'playing', false),

  // An empty or missing address becomes null, so a start of packaging without one also drops the
  // address of the package before.
  SET_PACKAGING_PROJECT: (state, { isPackaging, packageUrl }) => ({
    ...state,
    isPackaging,
    packageUrl: packageUrl || null,
  }),
  SET_PACKAGE_PROJECT_PROGRESS_VISIBLE: (state, { packageProgressVisible }) =>
    setField(state, 'packageProgressVisible', packageProgressVisible),
  SET_PACKAGE_PROGRESS_DIALOG_VISIBLE: (state, { packageDialogVisible }) =>
    setField(state, 'packageDialogVisible', packageDialogVisible),
  SET_PACKAGE_QRCODE_DIALOG_VISIBLE: (state, { packageQrCodeVisible }) =>
    setField(state, 'packageQrCodeVisible', packageQrCodeVisible),
  SET_PACKAGE_PROJECT_PROGRESS: (state, { packageProgress }) =>
    setField(state, 'packageProgress', packageProgress),
  SET_PROJECT_PACKAGE_TASK_LABEL: (state, { label }) => setField(state, 'packageTaskLabel', label),
  SET_PACKAGE_INFO: (state, info) =>
    setField(state, 'packageInfo', { ...state.packageInfo, ...info }),
  SET_COMPLETE_PACKAGE_DIALOG: (state, { packageCompleteVisible }) =>
    setField(state, 'packageCompleteVisible', packageCompleteVisible),

  // Replaces the whole record, unlike SET_PACKAGE_INFO, which merges. The position, the widget and
  // the visibility therefore have to come together.
  CHANGE_CONTEXT_MENU_INFO: (state, info) => setField(state, 'contextMenuInfo', { ...info }),
  CLOSE_CONTEXT_MENU: (state) => setField(state, 'contextMenuInfo', initialState.contextMenuInfo),
  OPEN_STYLE_DIALOG: (state, info) => setField(state, 'styleDialog', { visible: true, ...info }),
  // Going back to the initial record also lets go of the onSelect callback and the actor's id.
  CLOSE_STYLE_DIALOG: (state) => setField(state, 'styleDialog', initialState.styleDialog),
  SET_FOCUSED_WORKSPACE_AREA: (state, { area }) => setField(state, 'focusedWorkspaceArea', area),
})

/**
 * Clears the selection only if it is this widget; otherwise the same state object comes back. It
 * can stand below the reducer because the cases look it up when they run.
 */
const unselect = (state: ProjectState, widgetId: string) =>
  state.selectedWidgetId === widgetId ? setField(state, 'selectedWidgetId', undefined) : state
