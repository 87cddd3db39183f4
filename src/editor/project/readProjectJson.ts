import { copyAsJson } from '#base/deepValues.ts'
import { mapValues } from '#base/records.ts'
import { isPlainObject } from '#base/values.ts'
import type { WorkspaceRecord } from '#editor/blocklang/workspaces/workspaceData.ts'
import { createScreenRecord } from '#editor/store/createScreenRecord.ts'
import { ProjectSourceTag } from '#editor/store/enumerations.ts'
import type { WidgetRecord } from '#work/records.ts'

import type { ProjectJson, SharedCloudData } from './savedProject.ts'
import type { SavedScreen } from './savedScreens.ts'
import { withoutEmptyError } from './withoutEmptyError.ts'

/** A saved file or a shared document: only the latter knows the data in the cloud. */
export type ReadProject = ProjectJson & Partial<SharedCloudData>

/**
 * A copy in which nothing is missing: older works lack what came later, and some were damaged on their
 * way. Fails for what is no saved project, such as another file from the disk.
 */
export function readProjectJson(json: unknown): ReadProject {
  if (!isPlainObject(json) || !isPlainObject(json.screens) || !Array.isArray(json.screenIds)) {
    throw new Error('a saved project has screens')
  }
  // Blocks are most of a project. Nobody changes their records in place, so those need no copy.
  const given = copyAsJson({ ...json, tamber: {} }) as Partial<ReadProject>
  const screens = recordsIn(given.screens)
  const workspaces = recordsIn(json.tamber)
  const screenIds = given.screenIds!.filter((id) => screens[id])
  const complete = <Value>(make: (id: string) => Value) =>
    Object.fromEntries(screenIds.map((id) => [id, make(id)]))
  return {
    ...fill(given, {
      title: '',
      version: 1,
      imageFileList: [],
      soundFileList: [],
      iconFileList: [],
      fontFileList: [],
      globalVariableList: [],
      globalArrayList: [],
      globalObjectList: [],
      globalWidgetIds: [],
      extensionWidgetList: [],
      unsafeExtensionWidgetList: [],
      sourceTag: ProjectSourceTag.FREEDOM,
      sourceId: '',
    }),
    globalWidgets: readWidgets(given.globalWidgets),
    screenIds,
    screens: complete((id) => readScreen(id, screens[id]!)),
    tamber: complete((id) => readWorkspace(id, workspaces[id])),
  }
}

export function readScreen(id: string, given: object): SavedScreen {
  const { invisibleWidgetIds } = fill(given, { invisibleWidgetIds: [] as string[] })
  const widgets = readWidgets((given as SavedScreen).widgets)
  const widgetIds = Object.keys(widgets).filter((each) => !invisibleWidgetIds.includes(each))
  return { ...fill(given, { ...createScreenRecord(''), id, widgetIds }), widgets }
}

function readWidgets(given: unknown): Record<string, WidgetRecord> {
  const widgets = Object.entries(recordsIn(given)).flatMap(([id, record]) => {
    const widget = readWidget(id, record)
    return widget ? [[id, widget] as const] : []
  })
  return Object.fromEntries(widgets)
}

/** Changes the record in place. Undefined when nobody could draw it. */
export function readWidget(id: string, given: object): WidgetRecord | undefined {
  const widget = given as WidgetRecord
  // Ids begin with it.
  const type = /^.+_WIDGET(?=_)/.exec(id)?.[0] ?? ''
  const position = { x: 0, y: 0 }
  fill(widget, { id, type, position, size: { width: 120, height: 40 }, attributes: {} })
  if (widget.title !== undefined) fill(widget, { title: '' })
  if (widget.widgetIds !== undefined) fill(widget, { widgetIds: [] })
  return widget.type ? withoutEmptyError(widget) : undefined
}

/** If a single block lacked one of these, none of its screen could be shown. */
const readBlock = (given: object) =>
  fill(
    { ...given },
    {
      deletable: true,
      movable: true,
      editable: true,
      shadows: {},
      fields: {},
      field_constraints: {},
      field_extra_attr: {},
      mutation: '',
    },
  )

function readWorkspace(screenId: string, given: object = {}): WorkspaceRecord {
  const workspaceJson = { blocks: {}, connections: {}, comments: {} }
  const workspace = { screenId, workspaceJson, workspaceOffset: { x: 0, y: 0 } }
  const record = fill({ ...given }, workspace)
  const json = fill({ ...record.workspaceJson }, workspaceJson)
  const blocks = mapValues(recordsIn(json.blocks), readBlock)
  return { ...record, workspaceJson: { ...json, blocks } } as WorkspaceRecord
}

/** Adds in place what is missing, or no list, record or name where one belongs. */
function fill<Fields extends object>(given: object, defaults: Fields): Fields {
  const fields = given as Record<string, unknown>
  for (const [key, value] of Object.entries(defaults)) {
    const isKindFixed = typeof value === 'object' || key === 'title' || key === 'type'
    const isSound = isKindFixed ? kindOf(fields[key]) === kindOf(value) : fields[key] !== undefined
    if (!isSound) fields[key] = value
  }
  return fields as Fields
}

const kindOf = (value: unknown) =>
  Array.isArray(value) ? 'list' : value === null ? 'nothing' : typeof value

/** By id, without what is no record. */
function recordsIn(given: unknown): Record<string, object> {
  const entries = isPlainObject(given) ? Object.entries(given) : []
  return Object.fromEntries(
    entries.filter((entry): entry is [string, object] => isPlainObject(entry[1])),
  )
}
