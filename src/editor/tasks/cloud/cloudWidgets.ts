// What storage and database widgets have in common: each stands for something that the service keeps.
import { clearFieldReferences } from '#editor/blocklang/references/refreshers.ts'
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import {
  asyncUpdateProjectWidgetTitle,
  removeProjectGlobalWidget,
} from '#editor/store/actions/creators.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'
import { sendWidgetProperty } from '#editor/tasks/widgets/widgetProperties.ts'
import { deleteWidgetById } from '#work/editorWidgetMap.ts'
import type { WidgetRecord } from '#work/records.ts'

/** Renames the widget alone: the service has that name already. */
export function takeCloudName(widget: WidgetRecord, name: string): void {
  dispatchEditorAction(asyncUpdateProjectWidgetTitle(widget.id, name, true, true, false))
  sendWidgetProperty(widget, 'title', name)
}

/** Removes the widget alone. Its blocks, which name it as that kind, ask for another one. */
export function dropCloudWidget({ id }: WidgetRecord, fieldKind: string): void {
  clearFieldReferences(fieldKind, id)
  deleteWidgetById(id)
  dispatchEditorAction(removeProjectGlobalWidget(id))
  oTHelper.globalWidget?.clientOp.del(id)
}
