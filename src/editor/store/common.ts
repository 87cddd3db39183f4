/*
 * Holds the state that the editor's window shares: dialogs, toasts, console, stage, data grid,
 * saving, extension widgets and floating icons. The cases are built from helpers that set a field,
 * set a part of a record, or open and close a dialog, and the initial fields double as the closed
 * form of each dialog. Two preferences, the pinned toolbox and the stage ruler, are read from the
 * device when the state is made and written back whenever one of them is set. The language is read
 * from storage too, but setting it here changes only the state.
 */
import { List } from 'immutable'

import { readStoredLanguage } from '#base/messages.ts'
import { readStoredText, writeStoredText } from '#base/storage.ts'
import { toExtensionType } from '#work/widgetTypeRegistry.ts'

import type {
  CommonActions,
  ConfirmDialogInfo,
  FloatIcon,
  ToastInfo,
} from './actions/commonActions.ts'
import { EditPermission, ProjectDialogTab } from './enumerations.ts'
import type {
  ConsoleMessage,
  CourseListItem,
  TemplateListItem,
  UserInfo,
  UserWidget,
} from './records.ts'
import { setField } from './setField.ts'
import { createSliceReducer } from './sliceReducer.ts'

type Fields = Readonly<Record<string, unknown>>
/**
 * A dialog or toast record: whatever fields it needs, plus the flag that shows it.
 */
type Shown<T = Fields> = T & { visible: boolean }

const doNothing = () => {}
const noCell = { rowId: '', columnId: '' }
/**
 * Shared by both grid dialogs as their closed form, with an empty grid rather than none, so
 * readers can reach into grid without a check while the dialog is closed.
 */
const noGrid = { visible: false, grid: { id: '', name: '', header: {}, data: [] } }

/**
 * Also the source that close() copies from, so a value changed here changes what a dialog falls
 * back to when it closes. The three update stamps start at 0 and rise with every request: two
 * requests while the clock reads 1000 give 1000 and then 1001, so the second is still seen as a
 * change.
 */
const initialFields = {
  editAreaUpdatedAt: 0,
  previewAreaUpdatedAt: 0,
  extensionListUpdateAt: 0,
  commonToastInfo: { visible: false } as Shown<ToastInfo>,
  confirmDialogInfo: {
    visible: false,
    onClose: undefined,
    onConfirm: undefined,
    title: '',
    content: '',
  } as Shown<ConfirmDialogInfo>,
  richTextEditorDialogInfo: { visible: false, onConfirm: undefined, content: '' } as Shown<{
    /**
     * Starting text of the editor; the callback beside it takes the edited text in the same form,
     * as a string.
     */
    content: string
    onConfirm: ((content: string) => void) | undefined
  }>,
  iconLibraryDialog: {
    visible: false,
    onClose: undefined,
    onSelect: undefined,
    autoClose: true,
    value: '',
  } as Shown,
  userInfo: null as UserInfo | null,
  userInfoFetchDone: false,
  importFailToastInfo: { visible: false, importFailResults: [], fileType: 'image' } as Shown,
  stageToast: { visible: false } as Shown,
  stageState: { isActorDragging: false },
  projectDialog: { visible: false, selected: ProjectDialogTab.CREATE_PROJECT } as Shown<{
    selected: ProjectDialogTab
  }>,
  gridDialog: noGrid as Shown,
  gridStatus: {
    copiedContent: noCell,
    selectedContent: noCell,
    editingHeader: '',
    errorHeaders: [] as readonly string[],
    animationHeaders: [] as readonly string[],
    errorCells: {} as Fields,
    isCustomWidth: false,
  },
  tableDataDialog: noGrid as Shown,
  createTableDataDialog: { visible: false, widgetId: '' },
  widgetMallVisible: false,
  isProjectModified: false,
  isProjectFinishedOpen: false,
  lastSavedTime: undefined as number | undefined,
  projectSaveProgressDialog: { visible: false, progress: 10 },
  consoleMessages: List<ConsoleMessage>(),
  consoleHeight: 0,
  saving: false,
  widgetAttributeVisible: false,
  rightSideActiveMenu: undefined as unknown,
  signInDialogInfo: { visible: false } as Shown<{ onSuccess?: (() => void) | undefined }>,
  stageScale: 1,
  stageWidth: 412,
  stageVisible: true,
  isHoverBlockArea: false,
  collAutoSave: false,
  historyArchiveId: '',
  editPermission: EditPermission.Edit as EditPermission,
  historyDialogVisible: false,
  myExtensionWidgets: [] as readonly UserWidget[],
  blockImageDialogInfo: { visible: false, imgSrc: '' },
  releaseInfoDialogVisible: false,
  cloudDBGridDialogInfo: {
    widgetName: '',
    visible: false,
    cloudDBId: '',
    isProd: false,
    callback: doNothing,
  },
  cloudDBManagerDialogVisible: false,
  cloudDBPublishDialogInfo: { visible: false, type: '', callback: doNothing },
  sliderImageDialogInfo: {
    visible: false,
    widgetId: '',
    direction: 'HORIZONTAL',
    handleImageFileId: '',
    handleImageRatio: 1.5,
    handleImageDirection: 'HORIZONTAL',
    backgroundImageFileId: '',
    backgroundImageDirection: 'HORIZONTAL',
    trackImageFileId: '',
    trackImageDirection: 'HORIZONTAL',
  } as Fields,
  switchImageDialogInfo: {
    visible: false,
    widgetId: '',
    imageOpenFileId: '',
    imageCloseFileId: '',
  } as Fields,
  isOffLine: false,
  templateList: [] as readonly TemplateListItem[],
  courseList: [] as readonly CourseListItem[],
  courseDialogVisible: false,
  projectSavePrompt: { visible: false, openFrom: '' },
}

/**
 * The part of the state that outlives the session. A new preference also has to be named in
 * readPreferences and storePreferences, which list the fields one by one.
 */
interface Preferences {
  blockyToolboxPinned: boolean
  stageRulerVisible: boolean
}

type CommonState = Readonly<typeof initialFields> &
  Readonly<Preferences> & {
    readonly language: string
    readonly floatMiniIcons: {
      readonly fixedIcons: readonly FloatIcon[]
      readonly temporaryIcons: readonly FloatIcon[]
    }
  }

/**
 * Runs as a function because the language and the preferences come from the device's storage. The
 * preferences are kept out of initialFields so that they have one source for their defaults,
 * readPreferences.
 */
const getInitialState = (): CommonState => ({
  language: readStoredLanguage(),
  ...initialFields,
  ...readPreferences(),
  floatMiniIcons: { fixedIcons: [], temporaryIcons: [] },
})

const PREFERENCES_KEY = 'userConfig'

/**
 * Takes the preferences from storage and fills the gaps. Nothing stored is parsed as 'null' and
 * gives both defaults; text that isn't JSON throws and ends the same way, as stored is still null
 * then.
 */
function readPreferences(): Preferences {
  let stored: Partial<Preferences> | null = null
  try {
    stored = JSON.parse(readStoredText(PREFERENCES_KEY) ?? 'null') as Partial<Preferences> | null
  } catch {
    // Whatever else lies there: the defaults hold.
  }
  // Picks just the two known fields, so anything else in the stored object stays out of the state.
  // Stored {"stageRulerVisible":false} gives an unpinned toolbox by default and a hidden ruler as
  // stored.
  const { blockyToolboxPinned = false, stageRulerVisible = true } = stored ?? {}
  return { blockyToolboxPinned, stageRulerVisible }
}

/**
 * Writes both preferences together, as they share one stored text and writing one alone would lose
 * the other. It hands the state back so that a case can wrap it around its result.
 */
function storePreferences(state: CommonState): CommonState {
  const { blockyToolboxPinned, stageRulerVisible } = state
  writeStoredText(PREFERENCES_KEY, JSON.stringify({ blockyToolboxPinned, stageRulerVisible }))
  return state
}

const set =
  <Key extends keyof CommonState>(key: Key) =>
  (state: CommonState, value: CommonState[Key]) =>
    setField(state, key, value)
/** A part of a record inside the slice. */
const setPart =
  <Key extends keyof CommonState, Part extends keyof CommonState[Key]>(key: Key, part: Part) =>
  (state: CommonState, value: CommonState[Key][Part]) =>
    setField(state, key, { ...(state[key] as object), [part]: value } as CommonState[Key])
/** The page may have drawn what the last request was for in this very millisecond: each one is news. */
const mark =
  (key: 'editAreaUpdatedAt' | 'previewAreaUpdatedAt' | 'extensionListUpdateAt') =>
  (state: CommonState) =>
    setField(state, key, Math.max(Date.now(), state[key] + 1))
/**
 * Builds the record from the payload alone: fields left over from the last opening are gone, and
 * initial values the payload leaves out are not filled in. As the payload is spread last, a
 * visible of its own wins over true.
 */
const open =
  <Key extends keyof CommonState>(key: Key) =>
  (state: CommonState, fields: object) =>
    setField(state, key, { visible: true, ...fields } as CommonState[Key])
/**
 * Puts back the initial record, which hides the dialog and also drops its content and callbacks.
 * The copy keeps the shared initial object itself out of the state.
 */
const close =
  <Key extends keyof typeof initialFields>(key: Key) =>
  (state: CommonState) =>
    setField(state, key, { ...(initialFields[key] as unknown as object) } as CommonState[Key])

/**
 * Applied by REPLACE_FLOAT_ICON only; ADD_FLOAT_ICON stores the icon just as it is given.
 */
export const DEFAULT_FLOAT_ICON = { withClose: false, visible: true }

/**
 * All changes to icons pass through here, so fixedIcons is carried over untouched and only the
 * temporary ones change.
 */
const setIcons = (state: CommonState, temporaryIcons: readonly FloatIcon[]) =>
  setField(state, 'floatMiniIcons', { ...state.floatMiniIcons, temporaryIcons })

/**
 * Keeps names unique among the temporary icons, since the other cases find an icon by its name. A
 * second icon of the same name is refused with a console error, and the first one stays.
 */
function addIcon(state: CommonState, icon: FloatIcon): CommonState {
  const { temporaryIcons } = state.floatMiniIcons
  if (!temporaryIcons.some(({ name }) => name === icon.name)) {
    return setIcons(state, [...temporaryIcons, icon])
  }
  console.error('float icon name existed!')
  return state
}

export const commonReducer = createSliceReducer<CommonState, CommonActions>(getInitialState, {
  UPDATE_EDIT_AREA: mark('editAreaUpdatedAt'),
  UPDATE_PREVIEW_AREA: mark('previewAreaUpdatedAt'),
  UPDATE_EXTENSION_WIDGET_LIST: mark('extensionListUpdateAt'),
  SET_APP_LANGUAGE: (state, { language }) => setField(state, 'language', language),

  SHOW_COMMON_TOAST_INFO: open('commonToastInfo'),
  HIDE_COMMON_TOAST_INFO: close('commonToastInfo'),
  // Names its fields instead of using open(), so that showIcon is false and not undefined when
  // left out.
  SHOW_STAGE_TOAST: (state, { toast, showIcon = false }) =>
    setField(state, 'stageToast', { visible: true, toast, showIcon }),
  HIDE_STAGE_TOAST: close('stageToast'),
  SHOW_IMPORT_FAIL_TOAST: open('importFailToastInfo'),
  HIDE_IMPORT_FAIL_TOAST: close('importFailToastInfo'),

  // Sets the user and the flag in one step, so nobody can see the new user with the fetch still
  // marked as running.
  SET_USER_INFO: (state, userInfo) => ({ ...state, userInfo, userInfoFetchDone: true }),
  // Leaves userInfo alone. Together with a null user the flag tells that the fetch is over and
  // there is nobody signed in to show, as opposed to not knowing yet.
  SET_FETCH_USER_INFO_DONE: (state) => setField(state, 'userInfoFetchDone', true),

  OPEN_CONFIRM_DIALOG: open('confirmDialogInfo'),
  // Doesn't use close(), because the closed dialog also has both buttons switched off, and these
  // two fields are not part of the initial record.
  CLOSE_CONFIRM_DIALOG: (state) =>
    setField(state, 'confirmDialogInfo', {
      ...initialFields.confirmDialogInfo,
      cancelBtnVisible: false,
      confirmBtnVisible: false,
    }),
  OPEN_ICON_LIB_DIALOG: open('iconLibraryDialog'),
  CLOSE_ICON_LIB_DIALOG: close('iconLibraryDialog'),
  OPEN_RICH_TEXT_EDITOR_DIALOG: open('richTextEditorDialogInfo'),
  CLOSE_RICH_TEXT_EDITOR_DIALOG: close('richTextEditorDialogInfo'),
  SHOW_GRID_DIALOG: open('gridDialog'),
  HIDE_GRID_DIALOG: close('gridDialog'),
  SHOW_TABLE_DATA_DIALOG: open('tableDataDialog'),
  HIDE_TABLE_DATA_DIALOG: close('tableDataDialog'),
  SHOW_CREATE_TABLE_DATA_DIALOG: open('createTableDataDialog'),
  HIDE_CREATE_TABLE_DATA_DIALOG: close('createTableDataDialog'),
  OPEN_PROJECT_DIALOG: (state, { selected }) =>
    setField(state, 'projectDialog', { visible: true, selected }),
  CLOSE_PROJECT_DIALOG: close('projectDialog'),
  // Keeps the callback for whoever completes the sign-in; closing the dialog drops it along with
  // the rest.
  OPEN_SIGN_IN_DIALOG: (state, { onSuccess }) =>
    setField(state, 'signInDialogInfo', { visible: true, onSuccess }),
  CLOSE_SIGN_IN_DIALOG: close('signInDialogInfo'),
  // Shows or hides by the flag in the payload, so there is no closing counterpart. The block image
  // dialog below works in the same way.
  SHOW_CLOUD_DB_PUBLISH_DIALOG: (state, { visible, type, callback }) =>
    setField(state, 'cloudDBPublishDialogInfo', { visible, type, callback }),
  SET_BLOCK_IMAGE_DIALOG_INFO: (state, { visible, imgSrc }) =>
    setField(state, 'blockImageDialogInfo', { visible, imgSrc }),
  // The payload becomes the whole record. Nothing is merged from the former or the initial one, so
  // a caller has to pass each field the dialog needs, visible included. The same goes for the
  // switch images.
  TOGGLE_SLIDER_IMAGE_DIALOG: (state, info) =>
    setField(state, 'sliderImageDialogInfo', { ...info }),
  TOGGLE_SWITCH_IMAGE_DIALOG: (state, info) =>
    setField(state, 'switchImageDialogInfo', { ...info }),
  SET_PROJECT_SAVE_PROMPT: set('projectSavePrompt'),
  SHOW_HISTORY_DIALOG: set('historyDialogVisible'),
  SHOW_RELEASE_INFO_DIALOG: set('releaseInfoDialogVisible'),
  SHOW_CLOUD_DB_MANAGER_DIALOG: set('cloudDBManagerDialogVisible'),
  SET_COURSE_DIALOG_VISIBLE: set('courseDialogVisible'),

  SET_PROJECT_MODIFIED: set('isProjectModified'),
  SET_PROJECT_SAVING: set('saving'),
  SET_PROJECT_SAVE_PROGRESS_DIALOG: setPart('projectSaveProgressDialog', 'visible'),
  SET_PROJECT_OPEN_FINISHED: set('isProjectFinishedOpen'),
  SET_COLL_AUTO_SAVE: set('collAutoSave'),
  SET_PROJECT_SAVE_PROGRESS: setPart('projectSaveProgressDialog', 'progress'),
  SET_PROJECT_LAST_SAVED_TIME: set('lastSavedTime'),
  SET_PROJECT_EDIT_PERMISSION: set('editPermission'),
  SET_HISTORY_ARCHIVE_ID: set('historyArchiveId'),

  // Appends a copy, so that the caller can go on using its message object without changing what
  // the console lists. Messages pile up until CLEAR_CONSOLE_MESSAGE.
  APPEND_MESSAGE_TO_CONSOLE: (state, message) =>
    setField(state, 'consoleMessages', state.consoleMessages.push({ ...message })),
  CLEAR_CONSOLE_MESSAGE: (state) => setField(state, 'consoleMessages', List()),
  SET_CONSOLE_HEIGHT: set('consoleHeight'),

  SET_ACTOR_DRAGGING: setPart('stageState', 'isActorDragging'),
  // The field has to be set first: storePreferences reads the values from the state it is given,
  // and would store the old one if called on the state before the change.
  SET_STAGE_RULER_VISIBLE: (state, on) =>
    storePreferences(setField(state, 'stageRulerVisible', on)),
  SET_STAGE_VISIBLE: set('stageVisible'),
  SET_IS_HOVER_BLOCK_AREA: set('isHoverBlockArea'),
  SET_BLOCKY_TOOLBOX_PINED: (state, on) =>
    storePreferences(setField(state, 'blockyToolboxPinned', on)),
  SET_WIDGET_ATTRIBUTE_VISIBLE: set('widgetAttributeVisible'),
  SET_WIDGET_MALL_VISIBLE: set('widgetMallVisible'),
  SET_IS_OFF_LINE: set('isOffLine'),
  SET_STAGE_WIDTH: set('stageWidth'),
  SET_STAGE_SCALE: set('stageScale'),
  SET_RIGHT_SIDE_ACTIVE_MENU: set('rightSideActiveMenu'),

  // Takes just the two ids from the payload, so other fields of the action's data don't end up in
  // the state. An empty rowId and columnId, as in noCell, stand for no cell.
  SET_GRID_COPIED_CONTENT: (state, { rowId, columnId }) =>
    setPart('gridStatus', 'copiedContent')(state, { rowId, columnId }),
  SET_GRID_SELECTED_CONTENT: (state, { rowId, columnId }) =>
    setPart('gridStatus', 'selectedContent')(state, { rowId, columnId }),
  SET_GRID_EDITING_HEADER: (state, { columnId }) =>
    setPart('gridStatus', 'editingHeader')(state, columnId),
  // Replaces the former list of marked headers; to unmark all of them, pass an empty list.
  SET_GRID_ERROR_HEADERS: (state, { columnIds }) =>
    setPart('gridStatus', 'errorHeaders')(state, columnIds),
  SET_GRID_ANIMATION_HEADERS: (state, { columnIds }) =>
    setPart('gridStatus', 'animationHeaders')(state, columnIds),
  SET_GRID_ERROR_CELL: (state, { errorCells }) =>
    setPart('gridStatus', 'errorCells')(state, errorCells),
  SET_GRID_COLUMN_CUSTOM_WIDTH: setPart('gridStatus', 'isCustomWidth'),

  REPLACE_MY_EXTENSION_WIDGETS: (state, { widgets }) =>
    setField(state, 'myExtensionWidgets', widgets),
  // New widgets go to the front. Nothing is checked for duplicates here, so adding a widget that
  // is already listed shows it twice; REPLACE_MY_EXTENSION_WIDGETS sets the whole list instead.
  ADD_MY_EXTENSION_WIDGETS: (state, { widgets }) =>
    setField(state, 'myExtensionWidgets', [...widgets, ...state.myExtensionWidgets]),
  REMOVE_MY_EXTENSION_WIDGETS: (state, { widgetTypes }) => {
    // The given types are compared with the converted type of each widget, not with the stored
    // one, so callers must pass them in the form toExtensionType gives.
    const kept = state.myExtensionWidgets.filter(
      ({ type }) => !widgetTypes.includes(toExtensionType(type, true)),
    )
    return setField(state, 'myExtensionWidgets', kept)
  },
  SET_TEMPLATE_LIST: set('templateList'),
  SET_COURSE_LIST: set('courseList'),

  ADD_FLOAT_ICON: addIcon,
  // A name that no icon has removes nothing, so this may be called without looking first.
  REMOVE_FLOAT_ICON: (state, name) =>
    setIcons(
      state,
      state.floatMiniIcons.temporaryIcons.filter((icon) => icon.name !== name),
    ),
  // The new icon takes the place of the old one in the row. It may carry another name than the one
  // it replaces.
  REPLACE_FLOAT_ICON: (state, { name, icon }) => {
    // The icon's own fields win over the defaults: one that says only visible: false gets
    // withClose: false and stays hidden.
    const added = { ...DEFAULT_FLOAT_ICON, ...icon }
    const { temporaryIcons } = state.floatMiniIcons
    // With nothing to replace it is added at the end, and addIcon still refuses it if its own name
    // is taken.
    if (!temporaryIcons.some((old) => old.name === name)) return addIcon(state, added)
    return setIcons(
      state,
      temporaryIcons.map((old) => (old.name === name ? added : old)),
    )
  },
  // Hides or shows an icon without giving up its place, unlike removing it and adding it again.
  SET_FLOAT_ICON_VISIBLE_STATUS: (state, { name, visible }) =>
    setIcons(
      state,
      state.floatMiniIcons.temporaryIcons.map((icon) =>
        icon.name === name ? { ...icon, visible } : icon,
      ),
    ),
})
