// Which dictionaries and tables in the cloud the widgets of the open work use.
import { deepCopy } from '#base/deepValues.ts'
import { setDifference } from '#base/lists.ts'
import { editorWidgetMap } from '#work/editorWidgetMap.ts'
import type { WidgetRecord } from '#work/records.ts'
import { NO_CLOUD_ID, WidgetType } from '#work/widgetTypes.ts'

import { editorStore } from '../editorStore.ts'
import { selectInitialRefDictIds, selectInitialRefTableIds } from '../selectors.ts'

export interface CloudBinding {
  kind: 'dictionary' | 'table'
  /** The attribute that holds the id. */
  key: string
  id: number | string
  /** What the attribute holds when the widget uses nothing. */
  unbound: number | string
}

const BINDINGS: Record<string, Omit<CloudBinding, 'id'> | undefined> = {
  [WidgetType.CLOUD_SPACE_DICT_WIDGET]: {
    kind: 'dictionary',
    key: 'cloudDictId',
    unbound: NO_CLOUD_ID,
  },
  [WidgetType.CLOUD_SPACE_TABLE_WIDGET]: {
    kind: 'table',
    key: 'cloudTableId',
    unbound: NO_CLOUD_ID,
  },
  [WidgetType.NEW_LIST_VIEWER_WIDGET]: { kind: 'table', key: 'dataSource', unbound: '' },
}

/** Nothing for widgets that use nothing in the cloud. */
export function getCloudBinding({ type, attributes }: WidgetRecord): CloudBinding | undefined {
  const binding = BINDINGS[type]
  const id = binding && (attributes[binding.key] as number | string | undefined)
  // A list viewer's text is the id of a table within the work.
  const isLocal = type === WidgetType.NEW_LIST_VIEWER_WIDGET && typeof id === 'string'
  return binding && id && !isLocal ? { ...binding, id } : undefined
}

/** Those that use something in the cloud: dictionaries' widgets first, then tables', then list viewers. */
export function findCloudBoundWidgets(widgets: Iterable<WidgetRecord>): WidgetRecord[] {
  const bound = [...widgets].filter(getCloudBinding)
  return Object.keys(BINDINGS).flatMap((type) => bound.filter((widget) => widget.type === type))
}

const getUsedIds = (kind: CloudBinding['kind']) =>
  [...editorWidgetMap.values()].flatMap((widget) => {
    const binding = getCloudBinding(widget)
    return binding?.kind === kind ? binding.id : []
  })
export const getUsedCloudDictIds = () => getUsedIds('dictionary')
/** In the order of the widgets, repeats kept. */
export const getUsedCloudTableIds = () => getUsedIds('table')

export const hasCloudBoundListViewer = (): boolean =>
  [...editorWidgetMap.values()].some(
    (widget) => widget.type === WidgetType.NEW_LIST_VIEWER_WIDGET && getCloudBinding(widget),
  )

/** Somebody else's data can't be used. Gives copies of the changed widgets as they were. */
export function detachCloudReferences(
  widgets: Readonly<Record<string, WidgetRecord>>,
): WidgetRecord[] {
  return Object.values(widgets).flatMap((widget) => {
    const binding = getCloudBinding(widget)
    if (!binding) return []
    const before = deepCopy(widget)
    widget.attributes[binding.key] = binding.unbound
    return before
  })
}

// The service keeps a list of what each work uses. These are the differences from it.
export const findMissingCloudDictIds = () =>
  setDifference(getUsedCloudDictIds(), [...getRegisteredDictIds()])
export const findUnusedCloudDictIds = () =>
  setDifference([...getRegisteredDictIds()], [...getUsedCloudDictIds(), NO_CLOUD_ID])
export const findMissingCloudTableIds = () =>
  setDifference(getUsedCloudTableIds(), [...getRegisteredTableIds()])
export const findUnusedCloudTableIds = () =>
  setDifference([...getRegisteredTableIds()], [...getUsedCloudTableIds(), NO_CLOUD_ID])

const getRegisteredDictIds = () => selectInitialRefDictIds(editorStore.getState())
const getRegisteredTableIds = () => selectInitialRefTableIds(editorStore.getState())
