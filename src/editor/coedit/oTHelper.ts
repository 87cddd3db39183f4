// How the editor's tasks tell the others who edit the same work what has changed.
import type { WorkspaceRecord } from '#editor/blocklang/workspaces/workspaceData.ts'
import type { VariableScope } from '#editor/store/enumerations.ts'
import type {
  CloudColumn,
  CloudDictKey,
  CloudTable,
  CloudTableRow,
  ProjectScreen,
} from '#editor/store/records.ts'
import type {
  ExtensionWidgetEntry,
  IconFileRecord,
  ImageFileRecord,
  ShippedExtensionWidgetEntry,
  SoundFileRecord,
  WidgetRecord,
} from '#work/records.ts'

type Id = number | string
interface Area<Operations> {
  clientOp: Operations
}

interface VariableOperations {
  add(
    scope: VariableScope,
    screenId: string | undefined,
    id: string,
    name: string,
    defaultValue: unknown,
    index: number,
  ): void
  remove(scope: VariableScope, screenId: string | undefined, id: string): void
}
export type ChangeVariable = (
  scope: VariableScope,
  screenId: string | undefined,
  id: string,
  key: string,
  value: unknown,
) => void

/** What can be told, by the area of the shared document that it changes. */
export interface CoEditAreas {
  projectOt: Area<{ changeProjectProperty(key: string, value: unknown): void }>
  tamber: Area<{ addWorkspace(screenId: string, workspace: WorkspaceRecord | undefined): void }>
  widget: Area<{
    addWidgetOp(screenId: string, widget: WidgetRecord): void
    addInvisibleWidgetOp(screenId: string, widget: WidgetRecord): void
    addBrushAndActorWidgetOp(
      screenId: string,
      widget: WidgetRecord,
      parentId: string,
      parentWidgetIds: readonly string[],
    ): void
    deleteWidgetOp(screenId: string, widgetId: string): void
    deleteInvisibleWidgetOp(screenId: string, widgetId: string): void
    replaceWidgetAttributeOp(
      screenId: string,
      widgetId: string,
      key: string,
      value: unknown,
      isBasePropertyPriority?: boolean,
    ): void
  }>
  globalWidget: Area<{
    add(widget: WidgetRecord): void
    del(widgetId: string): void
    replaceWidgetAttributeOp(
      widgetId: string,
      key: string,
      value: unknown,
      isBasePropertyPriority?: boolean,
    ): void
  }>
  screen: Area<{
    addScreen(screen: ProjectScreen, index: number): void
    removeScreen(index: number, screenId: string): void
    updateScreenStyle(screenId: string, key: string, value: unknown): void
  }>
  imageFileList: Area<{
    add(image: ImageFileRecord): void
    remove(id: string): void
    replaceImageFileId(oldId: string, newId: string): void
    replaceImageFileCdnUrl(id: string, cdnUrl: string): void
  }>
  soundFileList: Area<{
    add(sounds: readonly SoundFileRecord[]): void
    remove(id: string): void
    replaceSoundName(id: string, name: string): void
    replaceSoundFileCdnUrl(id: string, cdnUrl: string): void
  }>
  iconFileList: Area<{
    add(icons: readonly IconFileRecord[]): void
    remove(id: string): void
    replaceIconName(id: string, name: string): void
    replaceIconFileCdnUrl(id: string, cdnUrl: string): void
  }>
  primitiveVariables: Area<VariableOperations & { update: ChangeVariable }>
  arrayVariables: Area<VariableOperations & { updateProperty: ChangeVariable }>
  objectVariables: Area<VariableOperations & { updateProperty: ChangeVariable }>
  broadcasts: Area<{ add(screenId: string, name: string, index: number): void }>
  extensionWidget: Area<{
    addUnsafeExtensionWidget(entry: ShippedExtensionWidgetEntry): void
    addMallExtensionWidget(entry: ExtensionWidgetEntry & { version?: number }): void
  }>
  cloudSpace: Area<{
    updateCloudDictKeys(id: Id, keys: readonly CloudDictKey[]): void
    updateCloudTableColumns(id: Id, columns: readonly CloudColumn[]): void
    updateCloudTableData(id: Id, rows: readonly CloudTableRow[]): void
    updateCloudDictList(list: readonly { id: Id; name?: string }[]): void
    updateCloudTableList(list: readonly CloudTable[]): void
  }>
  customEvent: { emit: { focusItem(type: string, id?: string): void } }
}

/** Without areas while nobody else edits the work: `oTHelper.widget?.clientOp…` tells nobody then. */
export const oTHelper: Partial<CoEditAreas> = {}
