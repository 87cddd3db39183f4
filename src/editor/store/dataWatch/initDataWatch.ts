import { editorWidgetMap } from '#work/editorWidgetMap.ts'
import { getLocalDocumentObject } from '#work/localDocuments.ts'
import { WidgetType } from '#work/widgetTypes.ts'

import { addDataWatchVariable } from '../actions/creators.ts'
import { dispatchEditorAction, editorStore } from '../editorStore.ts'
import type { DataWatchEntry, VariableRecord } from '../records.ts'
import { createDataWatchEntry } from './dataWatch.ts'

/** Lists all data of the open project. Nobody follows any of it yet. */
export function initDataWatch(): void {
  const { project } = editorStore.getState()
  const { globalVariableList, globalArrayList, globalObjectList, globalWidgetIds } = project
  const fromScreens = (key: 'primitiveVariables' | 'arrayVariables' | 'objectVariables') =>
    project.screens.toArray().map(({ id, [key]: variables }) => ({ screenId: id, variables }))

  const widgets = globalWidgetIds.flatMap((id) => editorWidgetMap.get(id) ?? [])
  const storages = widgets.filter(({ type }) => STORAGE_TYPES.includes(type))
  const tables = widgets.filter(({ type }) => type === WidgetType.TABLE_DATA_WIDGET)
  const watchWidget = (type: string, id: string, title: string | undefined, value: unknown) =>
    createDataWatchEntry(type, { id, name: title ?? '', defaultValue: 'no-use', value }, UNWATCHED)

  const entries = [
    ...watchVariables('PRIMITIVE', globalVariableList, fromScreens('primitiveVariables')),
    ...watchVariables('LIST', globalArrayList, fromScreens('arrayVariables')),
    ...watchVariables('DICT', globalObjectList, fromScreens('objectVariables')),
    ...storages.map(({ type, id, title, attributes }) =>
      watchWidget(type, id, title, getLocalDocumentObject(project.id, id) ?? attributes.fields),
    ),
    ...tables.map(({ type, id, title, attributes }) => watchWidget(type, id, title, attributes.db)),
  ]
  for (const entry of entries) dispatchEditorAction(addDataWatchVariable(entry))
}

const STORAGE_TYPES: readonly string[] = [
  WidgetType.NEW_LOCAL_STORAGE_WIDGET,
  WidgetType.LOCAL_STORAGE_WIDGET,
]

const UNWATCHED = { isWatching: false }

const watchVariables = (
  type: string,
  globals: readonly VariableRecord[],
  screens: readonly { screenId: string; variables: readonly VariableRecord[] }[],
): DataWatchEntry[] =>
  [{ screenId: 'GLOBAL', variables: globals }, ...screens].flatMap(({ screenId, variables }) =>
    variables.map((variable) => createDataWatchEntry(type, variable, { ...UNWATCHED, screenId })),
  )
