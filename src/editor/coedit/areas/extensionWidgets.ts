// The extension widgets of the project: their types must be there before the others' widgets can be shown.
import type { Path } from 'ot-json1'

import { formatIntlMessage } from '#base/messages.ts'
import {
  importExtensionWidgetFromUrl,
  takeExtensionWidgetCode,
} from '#editor/blocklang/extensionImport.ts'
import { readWidget } from '#editor/project/readProjectJson.ts'
import { closeConfirmDialog, openConfirmDialog } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { getComponent } from '#work/componentRegistry.ts'
import type {
  ExtensionWidgetEntry,
  ShippedExtensionWidgetEntry,
  WidgetRecord,
} from '#work/records.ts'
import type { WidgetTypeDescriptor } from '#work/widgetTypeDescriptor.ts'
import { isSafeExtensionType, stripExtensionPrefix } from '#work/widgetTypeRegistry.ts'

import { copyShared, insertItemOp, readShared, send, type ServerOp, setOp } from './sharedValues.ts'

const UNSAFE_LIST = 'unsafeExtensionWidgetList'
const CATALOGUE_LIST = 'extensionWidgetList'

/** Undefined where the work has no such list: then nothing is added to it. */
const findType = (list: string, type: string) =>
  readShared<{ type: string }[]>([list])?.findIndex((entry) => entry.type === type)

export const extensionWidget = {
  clientOp: {
    addUnsafeExtensionWidget(entry: ShippedExtensionWidgetEntry): void {
      const index = findType(UNSAFE_LIST, entry.type)
      if (index === undefined) return
      send(index < 0 ? insertItemOp([UNSAFE_LIST], entry) : setOp([UNSAFE_LIST, index], entry))
    },
    addMallExtensionWidget({
      id,
      cdnUrl,
      type,
      version = 0,
    }: ExtensionWidgetEntry & { version?: number }): void {
      if (findType(CATALOGUE_LIST, type) !== -1) return
      send(insertItemOp([CATALOGUE_LIST], { id, cdnUrl, type, version }))
    },
  },

  serverOp: {
    drop({ path }) {
      if (path.length !== 2 || path[0] !== UNSAFE_LIST) return
      const code = readShared<ShippedExtensionWidgetEntry>(path)?.code
      if (code) void tellWhileLoading(() => takeExtensionWidgetCode(code))
    },
  } satisfies ServerOp,
}

/** Shows the widget with that path, at once unless its type has to be loaded before. */
export function showWithItsType(path: Path, show: (widget: WidgetRecord) => void): void {
  const showPresent = () => {
    // The widget may have changed while its type was loading, or be gone.
    const given = copyShared<object>(path)
    // Somebody's editor may have sent half a widget.
    const widget = given && readWidget(path.at(-1) as string, given)
    if (widget) show(widget)
  }
  const type = readShared<WidgetRecord>(path)?.type
  const entry =
    type !== undefined && isSafeExtensionType(type) && !getComponent(type)
      ? readShared<ExtensionWidgetEntry[]>([CATALOGUE_LIST])?.find((one) => one.type === type)
      : undefined
  if (!entry) return showPresent()
  const load = () => importExtensionWidgetFromUrl(entry.cdnUrl, entry.id)
  void tellWhileLoading(load).then(showPresent)
}

/** Never fails: a widget without its type stays in the project, and is there when that can be loaded. */
async function tellWhileLoading(load: () => Promise<WidgetTypeDescriptor>): Promise<void> {
  const tell = (title: string, more: object = {}) => {
    if (isAsked()) return
    dispatchEditorAction(openConfirmDialog({ title, cancelBtnVisible: false, ...more }))
  }
  const stopTelling = () => !isAsked() && dispatchEditorAction(closeConfirmDialog())
  tell(formatIntlMessage('ExtensionWidget.loading'), { confirmBtnVisible: false })
  try {
    const { title, type } = await load()
    stopTelling()
    const names = { title, type: stripExtensionPrefix(type, isSafeExtensionType(type)) }
    tell(formatIntlMessage('ExtensionWidget.finishRegistration', names))
  } catch (error) {
    stopTelling()
    console.error(error)
  }
}

/** Whoever asked waits for the answer: no notice may take the place of the question. */
function isAsked(): boolean {
  const { visible, onConfirm } = editorStore.getState().common.confirmDialogInfo
  return visible && onConfirm !== undefined
}
