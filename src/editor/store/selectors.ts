/*
 * Reads values out of the editor's whole state, so that callers needn't know which slice holds
 * what. Most of the selectors are made by select and return a stored field as it is; the ones at
 * the end compute their answer from a slice. They change nothing and keep nothing between calls.
 * What they return is the state's own object, to be read and not written.
 */
import type { EditorState } from './editorStore.ts'
import { EditPermission } from './enumerations.ts'
import type { ProjectScreen } from './records.ts'

/**
 * Takes the slice and the field first and gives back a function of the state. The compiler checks
 * that the slice has that field, and the result has the field's exact type. No new object is made,
 * so an unchanged field compares equal from call to call.
 */
const select =
  <Slice extends keyof EditorState, Key extends keyof EditorState[Slice]>(slice: Slice, key: Key) =>
  (state: EditorState): EditorState[Slice][Key] =>
    state[slice][key]

/**
 * May be -1, before any screen is chosen and after a project is replaced. To get the screen itself
 * use selectCurrentScreen, which copes with that.
 */
export const selectProjectCurrentScreenIndex = select('project', 'currentScreenIndex')
export const selectProjectId = select('project', 'id')
export const selectProjectTitle = select('project', 'title')
/**
 * An immutable List, not an array: use get and size in place of brackets and length. The global
 * variable lists below are plain arrays.
 */
export const selectProjectScreens = select('project', 'screens')
export const selectProjectPackageInfo = select('project', 'packageInfo')
export const selectProjectKzbUrl = select('project', 'kzbUrl')
export const selectProjectShareInfo = select('project', 'projectShareInfo')
export const selectProjectSource = select('project', 'projectSource')
export const selectProjectPackageTaskLabel = select('project', 'packageTaskLabel')
export const selectGlobalVariableList = select('project', 'globalVariableList')
export const selectGlobalArrayList = select('project', 'globalArrayList')
export const selectGlobalObjectList = select('project', 'globalObjectList')
/**
 * Null until a token is set, and null again after CLEAR_PROJECT.
 */
export const selectProjectApiToken = select('project', 'apiToken')
/**
 * Undefined when nothing is selected. The id may belong to a widget of any screen or to a global
 * one, as selecting doesn't check where it stands.
 */
export const selectProjectSelectedWidgetId = select('project', 'selectedWidgetId')
export const selectGlobalWidgetIds = select('project', 'globalWidgetIds')
export const selectProjectJsonFrom = select('project', 'jsonFrom')
export const selectLanguage = select('common', 'language')
export const selectUserInfo = select('common', 'userInfo')
export const selectUserInfoFetchDone = select('common', 'userInfoFetchDone')
export const selectConsoleMessages = select('common', 'consoleMessages')
export const selectMyExtensionWidgets = select('common', 'myExtensionWidgets')
export const selectSoundFileList = select('resource', 'soundFileList')
export const selectIconFileList = select('resource', 'iconFileList')
export const selectFontFileList = select('resource', 'fontFileList')
export const selectIsAuthor = select('oTState', 'isAuthor')
export const selectOtCollWorkId = select('oTState', 'collWorkId')
export const selectFlyoutVisible = select('block', 'flyoutVisible')
export const selectInitialRefDictIds = select('cloudSpace', 'initialRefDictIds')
export const selectInitialRefTableIds = select('cloudSpace', 'initialRefTableIds')
export const selectCloudDictList = select('cloudSpace', 'cloudDictList')
export const selectCloudTableList = select('cloudSpace', 'cloudTableList')
export const selectCloudTableColumnList = select('cloudSpace', 'cloudTableColumnList')
export const selectCloudDictKeysList = select('cloudSpace', 'cloudDictKeysList')

/**
 * True for ReadOnly alone; with Preview or Edit it is false, so it doesn't answer whether editing
 * is allowed.
 */
export const selectIsReader = ({ common }: EditorState): boolean =>
  common.editPermission === EditPermission.ReadOnly

/** With the index -1 it is the last screen: a list counts negative positions from its end. */
export const selectCurrentScreen = ({ project }: EditorState): ProjectScreen | undefined =>
  project.screens.get(project.currentScreenIndex)
/**
 * Undefined when the project has no screens or the index lies past the end. With the index -1 and
 * screens A, B, C it is the id of C.
 */
export const selectCurrentScreenId = (state: EditorState): string | undefined =>
  selectCurrentScreen(state)?.id
/**
 * Searches the screens in order and gives undefined for an unknown id, so callers must handle a
 * screen that has been deleted meanwhile.
 */
export const selectScreenById = (
  { project }: EditorState,
  screenId: string,
): ProjectScreen | undefined => project.screens.find(({ id }) => id === screenId)
/** The screen on which the widget stands, visible or not. */
export const selectScreenOfWidget = (
  { project }: EditorState,
  widgetId: string,
): ProjectScreen | undefined =>
  project.screens.find(
    ({ widgetIds, invisibleWidgetIds }) =>
      widgetIds.includes(widgetId) || invisibleWidgetIds?.includes(widgetId),
  )
