// The extension widgets of the project: their types must be there before the others' widgets can be shown.
import { formatIntlMessage } from '#base/messages.ts'
import {
  importExtensionWidgetFromUrl,
  takeExtensionWidgetCode,
} from '#editor/blocklang/extensionImport.ts'
import { closeConfirmDialog, openConfirmDialog } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'
import { getComponent } from '#work/componentRegistry.ts'
import type {
  ExtensionWidgetEntry,
  ShippedExtensionWidgetEntry,
  WidgetRecord,
} from '#work/records.ts'
import type { WidgetTypeDescriptor } from '#work/widgetTypeDescriptor.ts'
import { isSafeExtensionType, stripExtensionPrefix } from '#work/widgetTypeRegistry.ts'

import { insertItemOp, readShared, send, type ServerOp, setOp } from './sharedValues.ts'

const UNSAFE_LIST = 'unsafeExtensionWidgetList'
const CATALOGUE_LIST = 'extensionWidgetList'

const findType = (list: string, type: string) =>
  readShared<{ type: string }[]>([list])?.findIndex((entry) => entry.type === type) ?? -1

export const extensionWidget = {
  clientOp: {
    addUnsafeExtensionWidget(entry: ShippedExtensionWidgetEntry): void {
      const index = findType(UNSAFE_LIST, entry.type)
      send(index < 0 ? insertItemOp([UNSAFE_LIST], entry) : setOp([UNSAFE_LIST, index], entry))
    },
    addMallExtensionWidget({
      id,
      cdnUrl,
      type,
      version = 0,
    }: ExtensionWidgetEntry & { version?: number }): void {
      if (findType(CATALOGUE_LIST, type) >= 0) return
      send(insertItemOp([CATALOGUE_LIST], { id, cdnUrl, type, version }))
    },
  },

  serverOp: {
    drop({ path }) {
      if (path.length !== 2 || path[0] !== UNSAFE_LIST) return
      const code = readShared<ShippedExtensionWidgetEntry>(path)?.code
      if (code) void tellWhileLoading(() => takeExtensionWidgetCode(code, false))
    },
  } satisfies ServerOp,
}

/** Nothing when there is nothing to wait for. */
export function loadMissingExtensionType(
  widget: WidgetRecord | undefined,
): Promise<void> | undefined {
  if (!widget || !isSafeExtensionType(widget.type) || getComponent(widget.type)) return undefined
  const entry = readShared<ExtensionWidgetEntry[]>([CATALOGUE_LIST])?.find(
    ({ type }) => type === widget.type,
  )
  return entry && tellWhileLoading(() => importExtensionWidgetFromUrl(entry.cdnUrl, entry.id))
}

/** Never fails: a widget without its type stays in the project, and is there when that can be loaded. */
async function tellWhileLoading(load: () => Promise<WidgetTypeDescriptor>): Promise<void> {
  const tell = (title: string, more: object = {}) =>
    dispatchEditorAction(openConfirmDialog({ title, cancelBtnVisible: false, ...more }))
  tell(formatIntlMessage('ExtensionWidget.loading'), { confirmBtnVisible: false })
  try {
    const { title, type } = await load()
    dispatchEditorAction(closeConfirmDialog())
    const names = { title, type: stripExtensionPrefix(type, isSafeExtensionType(type)) }
    tell(formatIntlMessage('ExtensionWidget.finishRegistration', names))
  } catch (error) {
    dispatchEditorAction(closeConfirmDialog())
    console.error(error)
  }
}
