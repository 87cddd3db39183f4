// The player's views draw what the player's store holds. Here that follows the open project.
import { shallowEqual } from 'react-redux'

import { mapValues } from '#base/records.ts'
import {
  editorStore,
  getComponent,
  getImageFileMap,
  getWidgetById,
  getWidgetsByType,
} from '#editor/editor.ts'
import { cloudTableRowsCache, tableDataMap } from '#player/core/runtimeDataMaps.ts'
import { getStore, initStore, type PlayerStore } from '#player/core/store.ts'
import { setWidget, updateScreen } from '#player/core/storeActions.ts'
import type { WidgetInstance, WidgetInstanceClass } from '#player/runtime/widgetInstances.ts'
import {
  addWidgetInstance,
  getAllWidgetInstances,
  getWidgetInstance,
} from '#player/runtime/widgetProperties.ts'
import type { CloudTableRow } from '#services/cloudDbClient.ts'
import {
  getFileUrl,
  type GridRecord,
  type Position,
  type ScreenRecord,
  type Size,
  type WidgetRecord,
} from '#work/records.ts'
import { instancePropsOf, isExtensionType } from '#work/widgetTypeRegistry.ts'

const SCREEN_KEYS = [
  'widgetIds',
  'backgroundColor',
  'backgroundImage',
  'backgroundImageResizeMode',
] as const

export function showScreen(screen: ScreenRecord): PlayerStore {
  takeNewRows()
  getAllWidgetInstances().forEach(keepFromChanging)
  widgetsOf(screen).forEach(makeInstance)
  return initStore({
    screenList: [screen],
    widgetMap: Object.fromEntries(widgetsOf(screen).map((widget) => [widget.id, { ...widget }])),
    imageFileMap: getImageFileMap(true),
    iconFileMap: getIconFileMap(),
    version: editorStore.getState().project.version,
  })
}

/** Draws what has changed, and nothing else. */
export function followScreen(screen: ScreenRecord): void {
  const store = getStore()
  const { widgetMap, screenList, imageFileMap, iconFileMap } = store.getState()
  const hasOtherPictures = takeFiles(imageFileMap, getImageFileMap(true))
  const hasOtherIcons = takeFiles(iconFileMap, getIconFileMap())
  const hasOtherFiles = hasOtherPictures || hasOtherIcons
  const changedTables = takeNewRows()
  for (const widget of widgetsOf(screen)) {
    const hasNewRows = changedTables.includes(widget.attributes.dataSource)
    const isChanged = !shallowEqual(widget, widgetMap.get(widget.id))
    if (hasOtherFiles || hasNewRows || isChanged || isOutdated(widget)) {
      makeInstance(widget)
      store.dispatch(setWidget(widget.id, { ...widget }, widget))
    }
  }
  for (const key of SCREEN_KEYS) {
    if (hasOtherFiles || screenList[0]?.[key] !== screen[key]) {
      store.dispatch(updateScreen(screen.id, key, screen[key]))
    }
  }
}

/** Says whether widgets may draw something else than before: a friend's picture can come after those that name it. */
function takeFiles<File extends Parameters<typeof getFileUrl>[0]>(
  known: Map<string, File>,
  files: Record<string, File>,
): boolean {
  const before = mapValues(Object.fromEntries(known), getFileUrl)
  known.clear()
  for (const [id, file] of Object.entries(files)) known.set(id, file)
  return !shallowEqual(before, mapValues(files, getFileUrl))
}

/** Lists show the rows of the work's tables, and of those in the cloud. Gives the ids of those that have changed. */
function takeNewRows(): unknown[] {
  const inCloud = editorStore
    .getState()
    .cloudSpace.cloudTableDataList.toArray()
    .filter(({ id, data }) => cloudTableRowsCache.get(Number(id)) !== data)
  const ownTables = getWidgetsByType('TABLE_DATA_WIDGET').filter(
    ({ id, attributes }) => tableDataMap.get(id) !== attributes.db,
  )
  for (const { id, data } of inCloud) cloudTableRowsCache.set(Number(id), data as CloudTableRow[])
  for (const { id, attributes } of ownTables) tableDataMap.set(id, attributes.db as GridRecord)
  return [...inCloud, ...ownTables].map(({ id }) => id)
}

/** While somebody moves or stretches the widget: its record hears of it in the end. */
export function showPlace(id: string, place: { position: Position; size: Size }): void {
  const widget = getStore().getState().widgetMap.get(id)
  if (widget) getStore().dispatch(setWidget(id, { ...widget, ...place }, place))
}

/** A widget that an author wrote draws itself, as it was made. */
function makeInstance(widget: WidgetRecord): void {
  const Class = classOf(widget)
  if (!Class) return
  const before = getWidgetInstance(widget.id)
  if (before) keepFromChanging(before)
  try {
    addWidgetInstance(widget.id, new Class(instancePropsOf(widget)))
  } catch (error) {
    console.error(error)
  }
}

/**
 * Timers of an instance go on when a newer one has taken its place, or when another screen is on show. They would write
 * old values over the new ones, or tell the console all the time that the widget is missing.
 */
const keepFromChanging = (instance: WidgetInstance) => Object.assign(instance, { setProps() {} })

/** Whether somebody has brought a newer version of the widget's type. */
const isOutdated = (widget: WidgetRecord) =>
  getWidgetInstance(widget.id)?.constructor !== classOf(widget)

const classOf = ({ type }: WidgetRecord) =>
  isExtensionType(type)
    ? (getComponent(type)?.component as WidgetInstanceClass | undefined)
    : undefined

export const widgetsOf = ({ widgetIds }: ScreenRecord): WidgetRecord[] =>
  widgetIds.flatMap((id) => getWidgetById(id) ?? [])

const getIconFileMap = () =>
  Object.fromEntries(
    editorStore
      .getState()
      .resource.iconFileList.toArray()
      .map((icon) => [icon.id, icon]),
  )
