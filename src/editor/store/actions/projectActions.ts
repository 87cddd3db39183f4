/*
 * Defines the payloads that change the open project in the store: variables, broadcasts, screens,
 * widgets, packaging state and some dialogs. Variable actions are composed from small types, a
 * scope part that says where the variable lives and a part with the new data. Loading brings a
 * whole `LoadedProject` in one action, while the others address a piece by its id, name or index.
 */
import type { List } from 'immutable'

import type { Position } from '#work/records.ts'

import type { ProjectJsonFrom, VariableScope } from '../enumerations.ts'
import type { ProjectScreen, ProjectSource, VariableRecord } from '../records.ts'

/** Which list holds a variable: the project's, or that of a screen. */
type InScope<Key extends string> = Record<Key, VariableScope> & { id: string; screenId?: string }
type New = { name: string; defaultValue: unknown; index?: number }
type Name = { name: string }
type Default = { defaultValue: unknown }
type WidgetOfScreen = { screenId: string; widgetId: string; isInvisibleWidget?: boolean }

export interface PackageInfo {
  readonly apkName: string
  readonly apkIcon: string
  readonly apkSplash: string
  readonly packLabel: string
  readonly isCancel: boolean
  /** Of the last app that was built. */
  readonly version?: string
}
export interface ProjectShareInfo {
  readonly title: string
  readonly desc: string
  readonly img: string
}
/** What a loaded project puts into the store. */
export interface LoadedProject {
  screens: readonly ProjectScreen[]
  title: string
  globalVariableList: readonly VariableRecord[]
  globalArrayList: readonly VariableRecord[]
  globalObjectList: readonly VariableRecord[]
  /**
   * Ids only: the widget records themselves aren't part of this payload.
   */
  globalWidgetIds: readonly string[]
}

/** What changes the open project's skeleton, by action type. */
export interface ProjectActions {
  /**
   * The scope's key differs by kind: `variableType` here, `arrayType` for arrays and `scopeType`
   * for objects. A payload built for one kind therefore doesn't fit another. `screenId` is
   * optional to the compiler even when the scope is a screen, so the sender must remember it.
   */
  ADD_PRIMITIVE_VARIABLE: InScope<'variableType'> & New
  ADD_ARRAY_VARIABLE: InScope<'arrayType'> & New
  ADD_OBJECT_VARIABLE: InScope<'scopeType'> & New
  DELETE_PRIMITIVE_VARIABLE: InScope<'variableType'>
  DELETE_ARRAY_VARIABLE: InScope<'arrayType'>
  DELETE_OBJECT_VARIABLE: InScope<'scopeType'>
  SET_PRIMITIVE_VARIABLE_NAME: InScope<'variableType'> & Name
  SET_ARRAY_VARIABLE_NAME: InScope<'arrayType'> & Name
  SET_OBJECT_VARIABLE_NAME: InScope<'scopeType'> & Name
  SET_PRIMITIVE_VARIABLE_DEFAULT_VALUE: InScope<'variableType'> & Default
  SET_ARRAY_VARIABLE_DEFAULT_VALUE: InScope<'arrayType'> & Default
  SET_OBJECT_VARIABLE_DEFAULT_VALUE: InScope<'scopeType'> & Default

  /**
   * A broadcast has no id: name and screen together identify it, so the name alone isn't enough to
   * delete one.
   */
  ADD_BROADCAST: { name: string; screenId: string; index?: number }
  DELETE_BROADCAST: { name: string; screenId: string }

  ADD_PROJECT_SCREEN: { screen: ProjectScreen; index?: number }
  DELETE_PROJECT_SCREEN: { screenId: string }
  MOVE_PROJECT_SCREEN: { from: number; to: number }
  /**
   * Takes the screen records themselves in their new order, whereas `SORT_SCREEN_BY_SCREEN_IDS`
   * takes only ids.
   */
  SORT_PROJECT_SCREEN: { screens: List<ProjectScreen> }
  UPDATE_PROJECT_SCREEN_TITLE: { screenId: string; title: string }
  UPDATE_PROJECT_SCREEN_COMMON_ATTRIBUTE: { screenId: string; key: string; value: unknown }
  UPDATE_PROJECT_SCREEN_SNAPSHOT: { screenId: string; snapshot: string }
  /**
   * A bare number; the `ASYNC_` task of similar name wraps it as `{ index }`.
   */
  SET_PROJECT_CURRENT_SCREEN_INDEX: number

  ADD_PROJECT_WIDGET: WidgetOfScreen
  REMOVE_PROJECT_WIDGET: WidgetOfScreen
  ADD_PROJECT_GLOBAL_WIDGET: { widgetId: string }
  REMOVE_PROJECT_GLOBAL_WIDGET: { widgetId: string }
  SORT_PROJECT_SCREEN_WIDGET_IDS: {
    screenId: string
    widgetIds: readonly string[]
    isInvisibleWidget?: boolean
  }
  SORT_PROJECT_GLOBAL_WIDGET_IDS: { widgetIds: readonly string[] }
  /**
   * `undefined` stands for no selection, but the key must be written out: `{}` doesn't compile.
   */
  SELECT_PROJECT_WIDGET: { widgetId: string | undefined }

  /**
   * `LoadedProject` has no project id; that is set by `REPLACE_PROJECT_ID`.
   */
  REPLACE_PROJECT: { project: LoadedProject }
  REPLACE_PROJECT_ID: { projectId: string }
  CLEAR_PROJECT: undefined
  CHANGE_PROJECT_TITLE: { title: string }
  SET_PROJECT_API_TOKEN: { token: string | null }
  UPDATE_PROJECT_KZB_URL: { kzbUrl: string }
  SET_PROJECT_JSON_FROM: ProjectJsonFrom
  SET_PROJECT_SOURCE: ProjectSource
  SET_PROJECT_SHARE_INFO: Partial<ProjectShareInfo>
  START_PLAYING_PROJECT: undefined
  STOP_PLAYING_PROJECT: undefined

  /**
   * `packageUrl` can be left out, `null` or an address, so a reducer can tell "not mentioned" from
   * "none".
   */
  SET_PACKAGING_PROJECT: { isPackaging: boolean; packageUrl?: string | null }
  SET_PACKAGE_PROJECT_PROGRESS_VISIBLE: { packageProgressVisible: boolean }
  SET_PACKAGE_PROGRESS_DIALOG_VISIBLE: { packageDialogVisible: boolean }
  SET_PACKAGE_QRCODE_DIALOG_VISIBLE: { packageQrCodeVisible: boolean }
  SET_PACKAGE_PROJECT_PROGRESS: { packageProgress: number }
  SET_PROJECT_PACKAGE_TASK_LABEL: { label: string | null }
  SET_PACKAGE_INFO: Partial<PackageInfo>
  SET_COMPLETE_PACKAGE_DIALOG: { packageCompleteVisible: boolean }

  CHANGE_CONTEXT_MENU_INFO: { position: Position; visible: boolean; widgetId: string }
  CLOSE_CONTEXT_MENU: undefined
  /**
   * `onSelect` gets the id of the chosen style, not the style itself.
   */
  OPEN_STYLE_DIALOG: { actorId: string; onSelect?: (styleId: string) => void }
  CLOSE_STYLE_DIALOG: undefined
  SET_FOCUSED_WORKSPACE_AREA: { area: unknown }
}
