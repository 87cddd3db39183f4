// A function for each action that several places send, also pages around the editor. Other actions are sent as records.
import type { EditorActions, EditorActionType } from './editorActions.ts'

const withoutPayload =
  <Type extends EditorActionType>(type: Type) =>
  () => ({ type, payload: undefined as EditorActions[Type] })

const withPayload =
  <Type extends EditorActionType>(type: Type) =>
  (payload: EditorActions[Type]) => ({ type, payload })

type Values<Payload, Names extends readonly (keyof Payload)[]> = {
  [Index in keyof Names]?: Payload[Names[Index]]
}

/** The arguments are the payload's fields, in this order; what isn't given is left out. */
const withFields =
  <Type extends EditorActionType, const Names extends readonly (keyof EditorActions[Type])[]>(
    type: Type,
    ...names: Names
  ) =>
  (...values: Values<EditorActions[Type], Names>) => ({
    type,
    payload: Object.fromEntries(
      (values as readonly unknown[]).map((value, index) => [names[index], value]),
    ) as EditorActions[Type],
  })

export const updateEditArea = withoutPayload('UPDATE_EDIT_AREA')
export const updatePreviewArea = withoutPayload('UPDATE_PREVIEW_AREA')
export const updateExtensionWidgetList = withoutPayload('UPDATE_EXTENSION_WIDGET_LIST')
export const showCommonToastInfo = withPayload('SHOW_COMMON_TOAST_INFO')
export const showStageToast = withFields('SHOW_STAGE_TOAST', 'toast', 'showIcon')
export const showImportFailToast = withFields(
  'SHOW_IMPORT_FAIL_TOAST',
  'importFailResults',
  'fileType',
)
export const setUserInfo = withPayload('SET_USER_INFO')
export const openConfirmDialog = withPayload('OPEN_CONFIRM_DIALOG')
export const openRichTextEditorDialog = withPayload('OPEN_RICH_TEXT_EDITOR_DIALOG')
export const closeConfirmDialog = withoutPayload('CLOSE_CONFIRM_DIALOG')
export const openSignInDialog = withFields('OPEN_SIGN_IN_DIALOG', 'onSuccess')
export const showCloudDbPublishDialog = withFields(
  'SHOW_CLOUD_DB_PUBLISH_DIALOG',
  'visible',
  'type',
  'callback',
)
export const setBlockImageDialogInfo = withFields(
  'SET_BLOCK_IMAGE_DIALOG_INFO',
  'visible',
  'imgSrc',
)
export const showHistoryDialog = withPayload('SHOW_HISTORY_DIALOG')
export const setProjectModified = withPayload('SET_PROJECT_MODIFIED')
export const setProjectSaving = withPayload('SET_PROJECT_SAVING')
export const setProjectSaveProgressDialog = withPayload('SET_PROJECT_SAVE_PROGRESS_DIALOG')
export const setProjectOpenFinished = withPayload('SET_PROJECT_OPEN_FINISHED')
export const setCollAutoSave = withPayload('SET_COLL_AUTO_SAVE')
export const setProjectSaveProgress = withPayload('SET_PROJECT_SAVE_PROGRESS')
export const setProjectLastSavedTime = withPayload('SET_PROJECT_LAST_SAVED_TIME')
export const setProjectEditPermission = withPayload('SET_PROJECT_EDIT_PERMISSION')
export const setHistoryArchiveId = withPayload('SET_HISTORY_ARCHIVE_ID')
export const appendMessageToConsole = withPayload('APPEND_MESSAGE_TO_CONSOLE')
export const clearConsoleMessage = withoutPayload('CLEAR_CONSOLE_MESSAGE')
export const replaceMyExtensionWidgets = withFields('REPLACE_MY_EXTENSION_WIDGETS', 'widgets')
export const setTemplateList = withPayload('SET_TEMPLATE_LIST')
export const setCourseList = withPayload('SET_COURSE_LIST')
export const removeFloatIcon = withPayload('REMOVE_FLOAT_ICON')
export const setFloatIconVisibleStatus = withFields(
  'SET_FLOAT_ICON_VISIBLE_STATUS',
  'name',
  'visible',
)
export const addPrimitiveVariable = withFields(
  'ADD_PRIMITIVE_VARIABLE',
  'variableType',
  'id',
  'name',
  'defaultValue',
  'screenId',
  'index',
)
export const addArrayVariable = withFields(
  'ADD_ARRAY_VARIABLE',
  'arrayType',
  'id',
  'name',
  'defaultValue',
  'screenId',
  'index',
)
export const addObjectVariable = withPayload('ADD_OBJECT_VARIABLE')
export const deletePrimitiveVariable = withFields(
  'DELETE_PRIMITIVE_VARIABLE',
  'variableType',
  'id',
  'screenId',
)
export const deleteArrayVariable = withFields(
  'DELETE_ARRAY_VARIABLE',
  'arrayType',
  'id',
  'screenId',
)
export const deleteObjectVariable = withFields(
  'DELETE_OBJECT_VARIABLE',
  'scopeType',
  'id',
  'screenId',
)
export const setPrimitiveVariableName = withFields(
  'SET_PRIMITIVE_VARIABLE_NAME',
  'variableType',
  'id',
  'name',
  'screenId',
)
export const setArrayVariableName = withFields(
  'SET_ARRAY_VARIABLE_NAME',
  'arrayType',
  'id',
  'name',
  'screenId',
)
export const setObjectVariableName = withFields(
  'SET_OBJECT_VARIABLE_NAME',
  'scopeType',
  'id',
  'name',
  'screenId',
)
export const setPrimitiveVariableDefaultValue = withFields(
  'SET_PRIMITIVE_VARIABLE_DEFAULT_VALUE',
  'variableType',
  'id',
  'defaultValue',
  'screenId',
)
export const setArrayVariableDefaultValue = withFields(
  'SET_ARRAY_VARIABLE_DEFAULT_VALUE',
  'arrayType',
  'id',
  'defaultValue',
  'screenId',
)
export const setObjectVariableDefaultValue = withFields(
  'SET_OBJECT_VARIABLE_DEFAULT_VALUE',
  'scopeType',
  'id',
  'defaultValue',
  'screenId',
)
export const addBroadcast = withFields('ADD_BROADCAST', 'name', 'screenId', 'index')
export const addProjectScreen = withFields('ADD_PROJECT_SCREEN', 'screen', 'index')
export const deleteProjectScreen = withFields('DELETE_PROJECT_SCREEN', 'screenId')
export const sortProjectScreen = withFields('SORT_PROJECT_SCREEN', 'screens')
export const updateProjectScreenTitle = withFields(
  'UPDATE_PROJECT_SCREEN_TITLE',
  'screenId',
  'title',
)
export const updateProjectScreenCommonAttribute = withFields(
  'UPDATE_PROJECT_SCREEN_COMMON_ATTRIBUTE',
  'screenId',
  'key',
  'value',
)
export const updateProjectScreenSnapshot = withFields(
  'UPDATE_PROJECT_SCREEN_SNAPSHOT',
  'screenId',
  'snapshot',
)
export const setProjectCurrentScreenIndex = withPayload('SET_PROJECT_CURRENT_SCREEN_INDEX')
export const addProjectWidget = withFields(
  'ADD_PROJECT_WIDGET',
  'screenId',
  'widgetId',
  'isInvisibleWidget',
)
export const removeProjectWidget = withFields(
  'REMOVE_PROJECT_WIDGET',
  'screenId',
  'widgetId',
  'isInvisibleWidget',
)
export const addProjectGlobalWidget = withFields('ADD_PROJECT_GLOBAL_WIDGET', 'widgetId')
export const removeProjectGlobalWidget = withFields('REMOVE_PROJECT_GLOBAL_WIDGET', 'widgetId')
export const sortProjectScreenWidgetIds = withFields(
  'SORT_PROJECT_SCREEN_WIDGET_IDS',
  'screenId',
  'widgetIds',
  'isInvisibleWidget',
)
export const selectProjectWidget = withFields('SELECT_PROJECT_WIDGET', 'widgetId')
export const replaceProject = withFields('REPLACE_PROJECT', 'project')
export const replaceProjectId = withFields('REPLACE_PROJECT_ID', 'projectId')
export const clearProject = withoutPayload('CLEAR_PROJECT')
export const changeProjectTitle = withFields('CHANGE_PROJECT_TITLE', 'title')
export const setProjectApiToken = withFields('SET_PROJECT_API_TOKEN', 'token')
export const updateProjectKzbUrl = withFields('UPDATE_PROJECT_KZB_URL', 'kzbUrl')
export const setProjectJsonFrom = withPayload('SET_PROJECT_JSON_FROM')
export const setProjectSource = withPayload('SET_PROJECT_SOURCE')
export const setProjectShareInfo = withPayload('SET_PROJECT_SHARE_INFO')
export const startPlayingProject = withoutPayload('START_PLAYING_PROJECT')
export const setPackagingProject = withFields('SET_PACKAGING_PROJECT', 'isPackaging', 'packageUrl')
export const setPackageProjectProgressVisible = withFields(
  'SET_PACKAGE_PROJECT_PROGRESS_VISIBLE',
  'packageProgressVisible',
)
export const setPackageProgressDialogVisible = withFields(
  'SET_PACKAGE_PROGRESS_DIALOG_VISIBLE',
  'packageDialogVisible',
)
export const setPackageQrcodeDialogVisible = withFields(
  'SET_PACKAGE_QRCODE_DIALOG_VISIBLE',
  'packageQrCodeVisible',
)
export const setPackageProjectProgress = withFields(
  'SET_PACKAGE_PROJECT_PROGRESS',
  'packageProgress',
)
export const setProjectPackageTaskLabel = withFields('SET_PROJECT_PACKAGE_TASK_LABEL', 'label')
export const setPackageInfo = withPayload('SET_PACKAGE_INFO')
export const showBlockPalette = withPayload('SHOW_BLOCK_PALETTE')
export const hideBlockPalette = withoutPayload('HIDE_BLOCK_PALETTE')
export const showCommonInputDialog = withPayload('SHOW_COMMON_INPUT_DIALOG')
export const setIsBlockDragDeleteArea = withPayload('SET_IS_BLOCK_DRAG_DELETE_AREA')
export const addDataWatchVariable = withPayload('ADD_DATA_WATCH_VARIABLE')
export const deleteDataWatchVariable = withPayload('DELETE_DATA_WATCH_VARIABLE')
export const updateDataWatchVariableProperty = withFields(
  'UPDATE_DATA_WATCH_VARIABLE_PROPERTY',
  'id',
  'property',
  'value',
)
export const clearDataWatchValue = withPayload('CLEAR_DATA_WATCH_VALUE')
export const initialOtState = withoutPayload('INITIAL_OT_STATE')
export const setCollWorkId = withFields('SET_COLL_WORK_ID', 'id')
export const setIsAuthor = withFields('SET_IS_AUTHOR', 'isAuthor')
export const setHasUnsentChanges = withPayload('SET_HAS_UNSENT_CHANGES')
export const setIsBehind = withPayload('SET_IS_BEHIND')
export const updateCooperationUserList = withFields('UPDATE_COOPERATION_USER_LIST', 'list')
export const updateOnlineCooperationUserList = withFields(
  'UPDATE_ONLINE_COOPERATION_USER_LIST',
  'list',
)
export const updateUserFocusOtInfoList = withFields('UPDATE_USER_FOCUS_OT_INFO_LIST', 'list')
export const updateOnlineCooperationUserColorRecord = withFields(
  'UPDATE_ONLINE_COOPERATION_USER_COLOR_RECORD',
  'colors',
)
export const addSoundState = withFields('ADD_SOUND_STATE', 'soundFiles', 'index')
export const addIconState = withFields('ADD_ICON_STATE', 'iconFiles', 'index')
export const removeSoundState = withFields('REMOVE_SOUND_STATE', 'id')
export const removeIconState = withFields('REMOVE_ICON_STATE', 'id')
export const renameSoundState = withFields('RENAME_SOUND_STATE', 'id', 'name')
export const renameIconState = withFields('RENAME_ICON_STATE', 'id', 'name')
export const changeSoundUrl = withFields('CHANGE_SOUND_URL', 'id', 'cdnUrl')
export const changeIconUrl = withFields('CHANGE_ICON_URL', 'id', 'cdnUrl')
export const replaceSoundResource = withFields('REPLACE_SOUND_RESOURCE', 'soundFileList')
export const replaceIconResource = withFields('REPLACE_ICON_RESOURCE', 'iconFileList')
export const updateResourceLibraryArea = withoutPayload('UPDATE_RESOURCE_LIBRARY_AREA')
export const updateCloudSpaceDictList = withPayload('UPDATE_CLOUD_SPACE_DICT_LIST')
export const updateCloudSpaceTableList = withPayload('UPDATE_CLOUD_SPACE_TABLE_LIST')
export const updateInitialRefDictIds = withPayload('UPDATE_INITIAL_REF_DICT_IDS')
export const appendInitialRefDictIds = withPayload('APPEND_INITIAL_REF_DICT_IDS')
export const removeInitialRefDictIds = withPayload('REMOVE_INITIAL_REF_DICT_IDS')
export const updateInitialRefTableIds = withPayload('UPDATE_INITIAL_REF_TABLE_IDS')
export const appendInitialRefTableIds = withPayload('APPEND_INITIAL_REF_TABLE_IDS')
export const removeInitialRefTableIds = withPayload('REMOVE_INITIAL_REF_TABLE_IDS')
export const updateCheckedTimestamp = withPayload('UPDATE_CHECKED_TIMESTAMP')
export const updateCloudDictKeysDetail = withFields('UPDATE_CLOUD_DICT_KEYS_DETAIL', 'id', 'data')
export const updateCloudTableColumnList = withFields(
  'UPDATE_CLOUD_TABLE_COLUMN_LIST',
  'id',
  'columns',
)
export const updateCloudTableListColumns = withFields(
  'UPDATE_CLOUD_TABLE_LIST_COLUMNS',
  'id',
  'columns',
)
export const updateCloudTableData = withFields('UPDATE_CLOUD_TABLE_DATA', 'id', 'data')
export const updateUiConfig = withPayload('UPDATE_UI_CONFIG')
/** Without options a new work. */
export const asyncCreateProject = (options: EditorActions['ASYNC_CREATE_PROJECT'] = {}) => ({
  type: 'ASYNC_CREATE_PROJECT' as const,
  payload: { ...options },
})
export const asyncSaveProject = withPayload('ASYNC_SAVE_PROJECT')
export const importProjectFromToDoc = withFields('IMPORT_PROJECT_FROM_TO_DOC', 'json')
export const asyncSetProjectCurrentScreenIndex = withFields(
  'ASYNC_SET_PROJECT_CURRENT_SCREEN_INDEX',
  'index',
  'shouldSaveCurrentData',
)
export const asyncRemoveProjectScreen = withFields(
  'ASYNC_REMOVE_PROJECT_SCREEN',
  'screenId',
  'isEmitOT',
)
export const sortScreenByScreenIds = withFields('SORT_SCREEN_BY_SCREEN_IDS', 'screenIds')
export const asyncUpdateProjectScreenCommonAttribute = withFields(
  'ASYNC_UPDATE_PROJECT_SCREEN_COMMON_ATTRIBUTE',
  'screenId',
  'key',
  'value',
  'isEmitOT',
)
export const asyncChangeProjectTitle = withFields('ASYNC_CHANGE_PROJECT_TITLE', 'title', 'isEmitOT')
export const asyncDeleteProjectWidget = withFields(
  'ASYNC_DELETE_PROJECT_WIDGET',
  'widgetId',
  'screenId',
  'isEmitOT',
)
export const asyncSelectProjectWidget = withFields(
  'ASYNC_SELECT_PROJECT_WIDGET',
  'widgetId',
  'isEmitOT',
)
export const asyncUpdateProjectWidgetAttribute = withFields(
  'ASYNC_UPDATE_PROJECT_WIDGET_ATTRIBUTE',
  'widgetId',
  'key',
  'value',
)
export const asyncUpdateProjectWidgetCommonAttribute = withFields(
  'ASYNC_UPDATE_PROJECT_WIDGET_COMMON_ATTRIBUTE',
  'widgetId',
  'key',
  'value',
  'shouldUpdatePreviewArea',
  'shouldUpdateEditArea',
  'isEmitOT',
  'isBasePropertyPriority',
)
export const asyncUpdateProjectWidgetTitle = withFields(
  'ASYNC_UPDATE_PROJECT_WIDGET_TITLE',
  'widgetId',
  'title',
  'shouldUpdatePreviewArea',
  'shouldUpdateEditArea',
  'isEmitOT',
)
export const asyncUpdateProjectWidgetIds = withFields(
  'ASYNC_UPDATE_PROJECT_WIDGET_IDS',
  'screenId',
  'widgetId',
  'widgetIds',
  'shouldUpdatePreviewArea',
  'shouldUpdateEditArea',
  'isEmitOT',
)
export const asyncUpdateProjectPackageProgress = () =>
  withPayload('ASYNC_UPDATE_PROJECT_PACKAGE_PROGRESS')(null)
export const asyncInitialCloudDbData = withoutPayload('ASYNC_INITIAL_CLOUD_DB_DATA')
export const asyncInitialCloudDbWidget = withoutPayload('ASYNC_INITIAL_CLOUD_DB_WIDGET')
export const asyncAddPrimitiveVariable = withFields(
  'ASYNC_ADD_PRIMITIVE_VARIABLE',
  'variableType',
  'id',
  'name',
  'defaultValue',
  'screenId',
  'index',
  'setBlockValue',
  'isEmitOT',
)
export const asyncAddArrayVariable = withFields(
  'ASYNC_ADD_ARRAY_VARIABLE',
  'arrayType',
  'id',
  'name',
  'defaultValue',
  'screenId',
  'index',
  'setBlockValue',
  'isEmitOT',
)
export const asyncAddObjectVariable = withPayload('ASYNC_ADD_OBJECT_VARIABLE')
export const asyncDeletePrimitiveVariable = withFields(
  'ASYNC_DELETE_PRIMITIVE_VARIABLE',
  'variableType',
  'id',
  'screenId',
  'isEmitOT',
)
export const asyncDeleteArrayVariable = withFields(
  'ASYNC_DELETE_ARRAY_VARIABLE',
  'arrayType',
  'id',
  'screenId',
  'isEmitOT',
)
export const asyncDeleteObjectVariable = withFields(
  'ASYNC_DELETE_OBJECT_VARIABLE',
  'scopeType',
  'id',
  'screenId',
  'isEmitOT',
)
export const asyncUpdatePrimitiveVariableProperty = withFields(
  'ASYNC_UPDATE_PRIMITIVE_VARIABLE_PROPERTY',
  'variableType',
  'id',
  'key',
  'value',
  'screenId',
  'isEmitOT',
)
export const asyncUpdateArrayVariableProperty = withFields(
  'ASYNC_UPDATE_ARRAY_VARIABLE_PROPERTY',
  'arrayType',
  'id',
  'key',
  'value',
  'screenId',
  'isEmitOT',
)
export const asyncUpdateObjectVariableProperty = withPayload(
  'ASYNC_UPDATE_OBJECT_VARIABLE_PROPERTY',
)
export const asyncAddBroadcast = withFields(
  'ASYNC_ADD_BROADCAST',
  'name',
  'screenId',
  'index',
  'setBlockValue',
  'isEmitOT',
)
export const asyncUpdateCloudDbData = withFields(
  'ASYNC_UPDATE_CLOUD_DB_DATA',
  'id',
  'columns',
  'isEmitOT',
)
export const asyncUpdateOnlineCooperationUserList = withFields(
  'ASYNC_UPDATE_ONLINE_COOPERATION_USER_LIST',
  'list',
)
export const asyncUpdateUserFocusOtInfo = withFields('ASYNC_UPDATE_USER_FOCUS_OT_INFO', 'info')
export const asyncChangeImageFileId = withFields(
  'ASYNC_CHANGE_IMAGE_FILE_ID',
  'newId',
  'oldId',
  'isEmitOT',
)
export const asyncDeleteImageFile = withFields('ASYNC_DELETE_IMAGE_FILE', 'imageFileId', 'isEmitOT')
export const asyncRemoveSound = withFields('ASYNC_REMOVE_SOUND', 'id', 'isEmitOT')
export const asyncRemoveIcon = withFields('ASYNC_REMOVE_ICON', 'id', 'isEmitOT')
export const asyncInitialCloudSpaceData = withoutPayload('ASYNC_INITIAL_CLOUD_SPACE_DATA')
export const asyncFetchCloudSpaceList = withoutPayload('ASYNC_FETCH_CLOUD_SPACE_LIST')
export const asyncCheckWidgetDataSourcesValid = withPayload('ASYNC_CHECK_WIDGET_DATA_SOURCES_VALID')
export const asyncFetchCloudDictKeysDetail = withFields(
  'ASYNC_FETCH_CLOUD_DICT_KEYS_DETAIL',
  'id',
  'showToast',
)
export const asyncFetchCloudTableColumnsDetail = withFields(
  'ASYNC_FETCH_CLOUD_TABLE_COLUMNS_DETAIL',
  'id',
  'showToast',
)
export const asyncUpdateCloudDictKeysDetail = withFields(
  'ASYNC_UPDATE_CLOUD_DICT_KEYS_DETAIL',
  'id',
  'data',
  'isEmitOT',
)
export const asyncUpdateCloudTableColumnsDetail = withFields(
  'ASYNC_UPDATE_CLOUD_TABLE_COLUMNS_DETAIL',
  'id',
  'columns',
  'isEmitOT',
)
export const asyncFetchCloudTableData = withFields('ASYNC_FETCH_CLOUD_TABLE_DATA', 'id')
export const asyncUpdateCloudDictList = withFields(
  'ASYNC_UPDATE_CLOUD_DICT_LIST',
  'list',
  'isEmitOT',
)
export const asyncUpdateCloudTableList = withFields(
  'ASYNC_UPDATE_CLOUD_TABLE_LIST',
  'list',
  'isEmitOT',
)
