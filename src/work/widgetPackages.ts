import { createComponentRecord, type ComponentRecord } from './componentRecords.ts'
import { addVisibleReservedProperties, type WidgetTypeDescriptor } from './widgetTypeDescriptor.ts'
import { registerWidgetMessages, type WidgetMessages } from './widgetTypeMessages.ts'
import { registerWidgetTypeEntry } from './widgetTypeRegistry.ts'

/** A widget type of our own. Its title and labels are keys of its messages. */
export interface WidgetPackage {
  types: WidgetTypeDescriptor
  messages: WidgetMessages
}

/** All that a running work asks of it. Completes the package in place: register each one only once. */
export function registerWidgetType({ types, messages }: WidgetPackage): void {
  addVisibleReservedProperties(types)
  registerWidgetMessages(types, messages)
  registerWidgetTypeEntry({ type: types.type, types, code: '' })
}

/** The same, with what the editor offers of it. */
export function registerWidgetPackage(
  widgetPackage: WidgetPackage,
  component?: unknown,
): ComponentRecord {
  registerWidgetType(widgetPackage)
  return createComponentRecord(widgetPackage.types, component)
}
