import { createComponentRecord, type ComponentRecord } from './componentRecords.ts'
import { addVisibleReservedProperties, type WidgetTypeDescriptor } from './widgetTypeDescriptor.ts'
import { registerWidgetMessages, type WidgetMessages } from './widgetTypeMessages.ts'
import { registerWidgetTypeEntry } from './widgetTypeRegistry.ts'

/** A widget type of our own. Its title and labels are keys of its messages. */
export interface WidgetPackage {
  types: WidgetTypeDescriptor
  messages: WidgetMessages
}

/** Completes the package in place: register each one only once. */
export function registerWidgetPackage(
  { types, messages }: WidgetPackage,
  component?: unknown,
): ComponentRecord {
  addVisibleReservedProperties(types)
  registerWidgetMessages(types, messages)
  const record = createComponentRecord(types, component)
  registerWidgetTypeEntry({ type: types.type, types, code: '' })
  return record
}
