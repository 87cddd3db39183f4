// The extension widgets that a user has in the catalogue.
import { importExtensionWidgetFromUrl } from '#editor/blocklang/extensionImport.ts'
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import { replaceMyExtensionWidgets, showCommonToastInfo } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { getEditorMessage } from '#editor/store/getEditorMessage.ts'
import { selectMyExtensionWidgets } from '#editor/store/selectors.ts'
import { getUserWidgetList } from '#editor/tasks/backend/userWidgets.ts'
import { getComponent } from '#work/componentRegistry.ts'
import {
  getWidgetTypeEntry,
  isSafeExtensionType,
  toExtensionType,
} from '#work/widgetTypeRegistry.ts'

/** Afterwards widgets of the type can be added. */
export async function registerExtensionWidget(widgetType: string): Promise<void> {
  if (getComponent(widgetType)) return
  const widget = selectMyExtensionWidgets(editorStore.getState()).find(
    ({ type }) => toExtensionType(type, true) === widgetType,
  )
  try {
    if (widget) await importExtensionWidgetFromUrl(widget.cdnUrl, widget.id)
    else showFailure()
  } catch (error) {
    showFailure()
    throw error
  }
  const entry = isSafeExtensionType(widgetType) ? getWidgetTypeEntry(widgetType) : undefined
  if (!entry || !('cdnUrl' in entry)) return
  const { id, cdnUrl, type } = entry
  oTHelper.extensionWidget?.clientOp.addMallExtensionWidget({ id, cdnUrl, type })
}

function showFailure(): void {
  const message = getEditorMessage('WidgetList.addFailureToast')
  dispatchEditorAction(showCommonToastInfo({ type: 'error', message }))
}

const LIST_SIZE = 20

/** Without an answer, or for a guest, the list stays as it is. */
export async function loadMyExtensionWidgets(): Promise<void> {
  try {
    dispatchEditorAction(replaceMyExtensionWidgets(await getUserWidgetList(1, LIST_SIZE)))
  } catch {
    // The user has not asked for it.
  }
}
