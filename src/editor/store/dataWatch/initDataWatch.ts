/*
 * Fills the data watch with an entry for each variable and each global data widget of the open
 * project. Variables come first, by type and with the global ones ahead of those of the screens,
 * then the storage widgets and last the tables. Every entry is dispatched on its own and starts
 * unwatched. The entry for a single widget can also be made from outside, with the same rules.
 */
import { getWidgetById } from '#work/editorWidgetMap.ts'
import { getLocalDocumentObject } from '#work/localDocuments.ts'
import type { WidgetRecord } from '#work/records.ts'
import { WidgetType } from '#work/widgetTypes.ts'

import { addDataWatchVariable } from '../actions/creators.ts'
import { dispatchEditorAction, editorStore } from '../editorStore.ts'
import type { DataWatchEntry, VariableRecord } from '../records.ts'
import { selectProjectId } from '../selectors.ts'
import { createDataWatchEntry } from './dataWatch.ts'

/** Lists all data of the open project. Nobody follows any of it yet. */
export function initDataWatch(): void {
  const { project } = editorStore.getState()
  const { globalVariableList, globalArrayList, globalObjectList, globalWidgetIds } = project
  const fromScreens = (key: 'primitiveVariables' | 'arrayVariables' | 'objectVariables') =>
    project.screens.toArray().map(({ id, [key]: variables }) => ({ screenId: id, variables }))
  // Widgets without data give undefined, which becomes an empty array and so vanishes from the
  // flattened list.
  const widgets = globalWidgetIds.flatMap((id) => createWidgetEntry(getWidgetById(id)) ?? [])
  const isTable = ({ type }: DataWatchEntry) => type === WidgetType.TABLE_DATA_WIDGET

  const entries = [
    ...watchVariables('PRIMITIVE', globalVariableList, fromScreens('primitiveVariables')),
    ...watchVariables('LIST', globalArrayList, fromScreens('arrayVariables')),
    ...watchVariables('DICT', globalObjectList, fromScreens('objectVariables')),
    ...widgets.filter((entry) => !isTable(entry)),
    ...widgets.filter(isTable),
  ]
  // Adding goes by id, so running this again for the same project replaces entries instead of
  // doubling them, and all are unwatched again.
  for (const entry of entries) dispatchEditorAction(addDataWatchVariable(entry))
}

/** Nothing for widgets that hold no data to follow. */
export function createWidgetEntry(widget: WidgetRecord | undefined): DataWatchEntry | undefined {
  if (!widget || !DATA_WIDGET_TYPES.includes(widget.type)) return undefined
  const { type, id, title = '', attributes } = widget
  // A function, so that the local document is looked up only for storage widgets and not for
  // tables, which carry their data in attributes.db.
  const stored = () => getLocalDocumentObject(selectProjectId(editorStore.getState()), id)
  // The stored document wins over the fields from the widget's attributes, which serve only when
  // nothing is stored.
  const value =
    type === WidgetType.TABLE_DATA_WIDGET ? attributes.db : (stored() ?? attributes.fields)
  return createDataWatchEntry(type, { id, name: title, defaultValue: 'no-use', value }, UNWATCHED)
}

/** The types of widgets that hold data to follow. */
export const DATA_WIDGET_TYPES: readonly string[] = [
  WidgetType.NEW_LOCAL_STORAGE_WIDGET,
  WidgetType.LOCAL_STORAGE_WIDGET,
  WidgetType.TABLE_DATA_WIDGET,
]

/**
 * Passed as options, so a field of the same name in the variable or widget itself would win over
 * it.
 */
const UNWATCHED = { isWatching: false }

/**
 * Treats the global variables as one more scope in front of the screens. Two globals and a screen
 * s1 with one variable give three entries, with the scopes GLOBAL, GLOBAL and s1.
 */
const watchVariables = (
  type: string,
  globals: readonly VariableRecord[],
  screens: readonly { screenId: string; variables: readonly VariableRecord[] }[],
): DataWatchEntry[] =>
  [{ screenId: 'GLOBAL', variables: globals }, ...screens].flatMap(({ screenId, variables }) =>
    variables.map((variable) => createDataWatchEntry(type, variable, { ...UNWATCHED, screenId })),
  )
