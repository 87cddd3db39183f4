import { runtimeLog } from '#player/core/runtimeLog.ts'
import { setWidgetAttribute } from '#player/runtime/operations/anyWidget.ts'
import type { WidgetRecord } from '#work/records.ts'

/** Stores first: the program asks the picker for its value inside the event. */
export function storeChoice({ id, type }: WidgetRecord, timeStamp: number, emit: () => void): void {
  setWidgetAttribute(id, 'timeStamp', timeStamp)
  emit()
  runtimeLog.playerWidgetLog({ widgetId: id, widgetType: type, message: 'onWidgetSelected' })
}
