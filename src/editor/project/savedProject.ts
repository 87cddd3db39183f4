// A whole work as plain JSON: the file that is saved, and the document that co-editors share.
import { copyAsJson } from '#base/deepValues.ts'
import { mapValues } from '#base/records.ts'
import { getWorkspacesRecord } from '#editor/blocklang/workspaces/shownScreen.ts'
import type { WorkspacesRecord } from '#editor/blocklang/workspaces/workspaceData.ts'
import { type EditorState, editorStore } from '#editor/store/editorStore.ts'
import type { ProjectSourceTag } from '#editor/store/enumerations.ts'
import type {
  CloudColumn,
  CloudDictKey,
  CloudTable,
  CloudTableRow,
  VariableRecord,
} from '#editor/store/records.ts'
import { selectIconFileList, selectSoundFileList } from '#editor/store/selectors.ts'
import {
  serializeIconFileList,
  serializeImageFileList,
  serializeSoundFileList,
} from '#editor/store/widgets/savedResources.ts'
import { editorImageFileList, getWidgetById } from '#work/editorWidgetMap.ts'
import type { LocalDocumentItem } from '#work/localDocuments.ts'
import type {
  ExtensionWidgetEntry,
  FontFileRecord,
  IconFileRecord,
  ImageFileRecord,
  ShippedExtensionWidgetEntry,
  SoundFileRecord,
  WidgetRecord,
} from '#work/records.ts'
import { getExtensionWidgetList, getUnsafeExtensionWidgetList } from '#work/widgetTypeRegistry.ts'
import { WidgetType } from '#work/widgetTypes.ts'

import { inLoadingTurn } from './projectTurns.ts'
import { pickWidgets, type SavedScreen, serializeScreen } from './savedScreens.ts'
import { findUsedFonts } from './usedFonts.ts'

/** What file and document have in common. */
interface SavedWork {
  authorId?: number | string
  title: string
  version: number
  screens: Record<string, SavedScreen>
  screenIds: string[]
  /** The blocks. */
  tamber: WorkspacesRecord
  imageFileList: ImageFileRecord[]
  soundFileList: SoundFileRecord[]
  iconFileList: IconFileRecord[]
  globalVariableList: VariableRecord[]
  globalArrayList: VariableRecord[]
  globalObjectList: VariableRecord[]
  globalWidgetIds: string[]
  globalWidgets: Record<string, WidgetRecord>
  extensionWidgetList: ExtensionWidgetEntry[]
  unsafeExtensionWidgetList: ShippedExtensionWidgetEntry[]
}

/** The saved file. */
export interface ProjectJson extends SavedWork {
  fontFileList: FontFileRecord[]
  sourceTag: ProjectSourceTag
  sourceId: string
}

/** What the work's data in the cloud look like, by the ids of dictionaries and tables. */
export interface SharedCloudData {
  cloudDictKeysList: Record<string, readonly CloudDictKey[]>
  cloudTableColumnList: Record<string, readonly CloudColumn[]>
  cloudTableDataList: Record<string, readonly CloudTableRow[]>
  cloudDictList: { id: number | string; name?: string }[]
  cloudTableList: CloudTable[]
}

/** The shared document. */
export interface ProjectDocument extends SavedWork, SharedCloudData {
  /**
   * Addresses of the files that people have uploaded while they shared the work, by hash: a version may have been
   * saved before a file had its address, and the file may have been removed since.
   */
  fileAddresses?: Record<string, string>
}

export const serializeProject = (keepCloudStorageValues = false): Promise<ProjectJson> =>
  inLoadingTurn(() => {
    const { project } = editorStore.getState()
    const tamber = getWorkspacesRecord()
    return write<ProjectJson>({
      tamber,
      globalWidgetIds: withUsedStorageWidgets(project.globalWidgetIds, tamber),
      fontFileList: findUsedFonts(),
      keepCloudStorageValues,
      more: { sourceTag: project.projectSource.tag, sourceId: project.projectSource.id },
    })
  })

export const serializeCoEditDocument = (): Promise<ProjectDocument> =>
  inLoadingTurn(() => {
    const { project, cloudSpace } = editorStore.getState()
    return write<ProjectDocument>({
      tamber: getWorkspacesRecord(),
      globalWidgetIds: project.globalWidgetIds,
      more: readCloudData(cloudSpace),
    })
  })

interface Parts {
  tamber: WorkspacesRecord
  globalWidgetIds: readonly string[]
  fontFileList?: FontFileRecord[]
  keepCloudStorageValues?: boolean
  /** The keys that come last. */
  more: object
}

/** Copies all at one moment: people go on building while pictures are being read. */
async function write<Written extends SavedWork>({
  tamber,
  fontFileList,
  more,
  ...parts
}: Parts): Promise<Written> {
  const known = describeProject(parts)
  // These three lists get their places here, and their contents below.
  const files = { imageFileList: [], soundFileList: [], iconFileList: [] }
  const copy: unknown = copyAsJson({ ...known, ...files, tamber, fontFileList, ...more })
  const [imageFileList, soundFileList, iconFileList] = await Promise.all([
    serializeImageFileList(),
    serializeSoundFileList(),
    serializeIconFileList(),
  ])
  return Object.assign(copy as Written, { imageFileList, soundFileList, iconFileList })
}

/**
 * All but the blocks, for whoever writes it down at once: these are the editor's own records. Files that aren't
 * uploaded have their addresses on this page.
 */
export function describeProject({
  globalWidgetIds = editorStore.getState().project.globalWidgetIds,
  keepCloudStorageValues = false,
}: Partial<Pick<Parts, 'globalWidgetIds' | 'keepCloudStorageValues'>> = {}) {
  const state = editorStore.getState()
  const { project, common } = state
  const screens = project.screens.toArray()
  const globalWidgets = pickWidgets(globalWidgetIds.filter((id) => getWidgetById(id)?.type))
  // What isn't written down here is lost at the next opening.
  return {
    authorId: common.userInfo?.id,
    title: project.title,
    version: project.version,
    screens: Object.fromEntries(screens.map((screen) => [screen.id, serializeScreen(screen)])),
    screenIds: screens.map(({ id }) => id),
    tamber: {},
    imageFileList: editorImageFileList,
    soundFileList: selectSoundFileList(state).toArray(),
    iconFileList: selectIconFileList(state).toArray(),
    fontFileList: undefined,
    globalVariableList: project.globalVariableList,
    globalArrayList: project.globalArrayList,
    globalObjectList: project.globalObjectList,
    globalWidgetIds,
    globalWidgets: keepCloudStorageValues
      ? globalWidgets
      : mapValues(globalWidgets, withoutStoredValues),
    extensionWidgetList: getExtensionWidgetList(),
    unsafeExtensionWidgetList: getUnsafeExtensionWidgetList(),
  } satisfies Record<keyof SavedWork | 'fontFileList', unknown>
}

/** Cloud storage widgets belong to the account: a work has those that its blocks name. */
function withUsedStorageWidgets(globalWidgetIds: readonly string[], tamber: WorkspacesRecord) {
  const isStorage = (id: string | undefined) => id?.startsWith(WidgetType.CLOUD_STORAGE_WIDGET)
  const named = Object.values(tamber)
    .flatMap(({ workspaceJson }) => Object.values(workspaceJson.blocks))
    .map(({ fields }) => fields.WIDGET_ID!)
  return [...globalWidgetIds.filter((id) => !isStorage(id)), ...new Set(named.filter(isStorage))]
}

/** What a cloud storage widget holds belongs to the account of the work's author. */
export function withoutStoredValues(widget: WidgetRecord): WidgetRecord {
  const { type, attributes } = widget
  if (type !== WidgetType.CLOUD_STORAGE_WIDGET || !attributes.fields) return widget
  const fields = (attributes.fields as LocalDocumentItem[]).map((item) => ({ ...item, value: '' }))
  return { ...widget, attributes: { ...attributes, fields } }
}

const readCloudData = (cloud: EditorState['cloudSpace']): SharedCloudData => ({
  cloudDictKeysList: byId(cloud.cloudDictKeysList, ({ data }) => data),
  cloudTableColumnList: byId(cloud.cloudTableColumnList, ({ columns }) => columns),
  cloudTableDataList: byId(cloud.cloudTableDataList, ({ data }) => data),
  cloudDictList: [...cloud.cloudDictList],
  cloudTableList: [...cloud.cloudTableList],
})

const byId = <Item extends { id: number | string }, Value>(
  items: Iterable<Item>,
  valueOf: (item: Item) => Value,
): Record<string, Value> =>
  Object.fromEntries(Array.from(items, (item) => [String(item.id), valueOf(item)]))
