import { runtimeLog } from '#player/core/runtimeLog.ts'
import { updateWidgetAttributes } from '#player/runtime/widgetAccess.ts'
import type { WidgetRecord } from '#work/records.ts'

import type { PickerAttributes } from './pickerModel.ts'

/** Stores first: the program asks the picker for its value inside the event. */
export function storeChoice({ id, type }: WidgetRecord, timeStamp: number, emit: () => void): void {
  updateWidgetAttributes<PickerAttributes>(id, { timeStamp })
  emit()
  runtimeLog.playerWidgetLog({ widgetId: id, widgetType: type, message: 'onWidgetSelected' })
}
