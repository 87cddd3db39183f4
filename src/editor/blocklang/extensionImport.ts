// Brings extension widgets into the editor: those of a work that opens, and those that somebody adds.
import { httpClient } from '#base/httpClient.ts'
import { formatIntlMessage } from '#base/messages.ts'
import '#base/messages/editorMessages.ts'
import { settleAll } from '#base/settleAll.ts'
import { inTime } from '#base/timing.ts'
import { toCatalogueAddress } from '#base/urls.ts'
import {
  openConfirmDialog,
  setProjectModified,
  updateExtensionWidgetList,
} from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { selectCurrentScreen, selectGlobalWidgetIds } from '#editor/store/selectors.ts'
import {
  compileExtensionWidget,
  type CompiledExtensionWidget,
} from '#player/device/extension/compileExtensionWidget.ts'
import { type ComponentRecord, createComponentRecord } from '#work/componentRecords.ts'
import {
  registerComponents,
  unregisterComponent,
  unregisterComponents,
  WidgetCategory,
} from '#work/componentRegistry.ts'
import type { ExtensionWidgetEntry, ShippedExtensionWidgetEntry } from '#work/records.ts'
import type { WidgetTypeDescriptor } from '#work/widgetTypeDescriptor.ts'
import { registerWidgetLabels } from '#work/widgetTypeMessages.ts'
import {
  clearExtensionWidgetEntries,
  hasWidgetTypeEntry,
  registerCdnWidgetEntry,
  registerWidgetTypeEntry,
  stripExtensionPrefix,
} from '#work/widgetTypeRegistry.ts'

import { getShownBlocks, refreshToolbox } from './references/shownBlocks.ts'
import { registerWidgetCategoryCallback } from './toolbox/categoryCallbacks.ts'
import { toolboxManager } from './toolbox/toolboxManager.ts'
import { getCurrentScreenId, selectWorkspaceByScreenId } from './workspaces/shownScreen.ts'

const COMPILE_LIMIT_MS = 20_000

/** Compiler and libraries come over the network, and may get lost there. */
const compile = (code: string, isSafe: boolean) =>
  inTime(compileExtensionWidget(code, isSafe), COMPILE_LIMIT_MS)

/**
 * Takes the place of all extension widgets of the work before. One that fails fails the whole: that work
 * stays open then, and has its widgets back.
 */
export async function loadProjectExtensionWidgets(
  extensionWidgetList: readonly Partial<ExtensionWidgetEntry>[],
  unsafeExtensionWidgetList: readonly ShippedExtensionWidgetEntry[],
): Promise<void> {
  const components = unregisterComponents(WidgetCategory.EXTENSION)
  const entries = clearExtensionWidgetEntries()
  try {
    await settleAll(
      unsafeExtensionWidgetList.map(async ({ code }) => {
        const compiled = await compile(code, false)
        registerExtensionWidgetType(compiled)
        const { types } = compiled
        registerWidgetTypeEntry({ type: types.type, types, code })
      }),
    )
    dispatchEditorAction(updateExtensionWidgetList())
    await settleAll(
      extensionWidgetList.flatMap(({ cdnUrl, id }) =>
        cdnUrl && id ? [fetchCatalogueWidget(cdnUrl, id)] : [],
      ),
    )
  } catch (failure) {
    restoreExtensionWidgets(components, entries)
    throw failure
  }
}

/** In place of new ones of the same names. */
function restoreExtensionWidgets(
  components: ComponentRecord[],
  entries: ReturnType<typeof clearExtensionWidgetEntries>,
): void {
  for (const { type } of components) unregisterComponent(type)
  registerComponents(WidgetCategory.EXTENSION, components)
  for (const entry of entries) {
    registerWidgetLabels(entry.types)
    if ('code' in entry) registerWidgetTypeEntry(entry)
    else registerCdnWidgetEntry(entry)
  }
  dispatchEditorAction(updateExtensionWidgetList())
}

export async function importExtensionWidgetFromUrl(
  cdnUrl: string,
  id: number,
): Promise<WidgetTypeDescriptor> {
  const types = await fetchCatalogueWidget(cdnUrl, id)
  refreshBlocks(types.type)
  return types
}

/** Only the catalogue's widgets are fetched. */
async function fetchCatalogueWidget(cdnUrl: string, id: number): Promise<WidgetTypeDescriptor> {
  const address = toCatalogueAddress(cdnUrl)
  if (!address) throw new Error(`${cdnUrl} is not in the widget catalogue`)
  // The random part keeps caches from answering with an older version.
  const { data } = await httpClient.get<Blob>(`${address}?t=${Math.random()}`, {
    responseType: 'blob',
    withCredentials: false,
  })
  const types = await importExtensionWidgetFile(data, true)
  registerCdnWidgetEntry({ id, type: types.type, types, cdnUrl })
  return types
}

export const importExtensionWidgetFile = async (
  file: Blob,
  isSafe: boolean,
): Promise<WidgetTypeDescriptor> => importExtensionWidgetCode(await file.text(), isSafe)

/** The source of an unsafe widget travels in the work. */
export async function importExtensionWidgetCode(
  code: string,
  isSafe: boolean,
): Promise<WidgetTypeDescriptor> {
  const compiled = await compile(code, isSafe)
  const { types } = compiled
  await new Promise<void>((resolve, reject) => {
    registerExtensionWidgetType(compiled, resolve, () =>
      reject(new Error('User cancel import widget')),
    )
  })
  if (isSafe) {
    dispatchEditorAction(updateExtensionWidgetList())
    return types
  }
  showSource(types, code)
  tellCoEditors({ type: types.type, code })
  dispatchEditorAction(setProjectModified(true))
  return types
}

/** Asks nobody: the co-editor who brought the widget has been asked, and the shared work has it already. */
export async function takeExtensionWidgetCode(code: string): Promise<WidgetTypeDescriptor> {
  const compiled = await compile(code, false)
  replaceType(compiled)
  showSource(compiled.types, code)
  return compiled.types
}

function showSource(types: WidgetTypeDescriptor, code: string): void {
  registerWidgetTypeEntry({ type: types.type, types, code })
  refreshBlocks(types.type)
  dispatchEditorAction(updateExtensionWidgetList())
}

/**
 * On the open screen the type's blocks still have the shape of an older version, or that of a missing widget. A
 * friend's widget that came before its type has no blocks in the toolbox yet.
 */
function refreshBlocks(type: string): void {
  const isUsed = getShownBlocks().some((block) => block.mutation_to_string().includes(type))
  if (isUsed) selectWorkspaceByScreenId(getCurrentScreenId())
  const state = editorStore.getState()
  toolboxManager.update(selectCurrentScreen(state))
  toolboxManager.updateGlobalWidget(selectGlobalWidgetIds(state))
  refreshToolbox()
}

let tellCoEditors: (widget: ShippedExtensionWidgetEntry) => void = () => {}
/** Editing together sends what somebody imports to the others. */
export function onWidgetImport(tell: typeof tellCoEditors): void {
  tellCoEditors = tell
}

/** Offers the type's widgets and blocks. When the work brings its source already, the user is asked. */
function registerExtensionWidgetType(
  compiled: CompiledExtensionWidget,
  onDone?: () => void,
  onCancel?: () => void,
): void {
  const { type, title } = compiled.types
  if (!hasWidgetTypeEntry(type)) {
    registerType(compiled)
    onDone?.()
    return
  }
  const names = { title, type: stripExtensionPrefix(type, false) }
  dispatchEditorAction(
    openConfirmDialog({
      title: formatIntlMessage('ExtensionWidget.dialogTitle', names),
      allowText: formatIntlMessage('ExtensionWidget.overwrite'),
      isDangerous: true,
      onConfirm() {
        replaceType(compiled)
        onDone?.()
      },
      onCancel,
    }),
  )
}

function replaceType(compiled: CompiledExtensionWidget): void {
  unregisterComponent(compiled.types.type)
  registerType(compiled)
}

function registerType({ types, widget }: CompiledExtensionWidget): void {
  takeUntypedAsTexts(types)
  registerWidgetLabels(types)
  registerComponents(WidgetCategory.EXTENSION, [createComponentRecord(types, widget)])
  registerWidgetCategoryCallback(types.type)
}

/** Authors may leave out what a property or parameter holds. No block could be made for it. */
function takeUntypedAsTexts({ properties, methods, events }: WidgetTypeDescriptor): void {
  const params = [...methods, ...events].flatMap((member) => member.params)
  for (const member of [...properties, ...params]) member.valueType ??= 'string'
}
