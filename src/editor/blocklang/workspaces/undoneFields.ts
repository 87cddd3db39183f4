import type { BaseEvent, ChangeEvent, CreateEvent, DeleteEvent } from '#blocks/tamber.ts'

import { workspaces } from './workspaceData.ts'

/** Undo and redo, on all screens, bring back the new value where fields have had the old one. */
export function replaceUndoneFieldValue(
  fieldName: string,
  oldValue: string,
  newValue: string,
): void {
  const follow = (value: unknown) => (value === oldValue ? newValue : value)
  const fields = `field[name="${fieldName}"]`
  for (const workspace of workspaces.values()) {
    for (const event of [...workspace.getUndoStack(), ...workspace.getRedoStack()]) {
      if (isFieldChange(event) && event.get_name() === fieldName) {
        const { old_value, new_value } = event._data
        event._data = {
          ...event._data,
          old_value: follow(old_value),
          new_value: follow(new_value),
        }
      }
      for (const field of getBlocksOf(event)?.querySelectorAll(fields) ?? []) {
        field.textContent = follow(field.textContent) as string
      }
    }
  }
}

const isFieldChange = (event: BaseEvent): event is ChangeEvent =>
  event.type === 'change' && (event as ChangeEvent).element === 'field'

/** What the event has added or taken away. */
function getBlocksOf(event: BaseEvent): Element | undefined {
  if (event.type === 'create') return (event as CreateEvent)._xml
  return event.type === 'delete' ? (event as DeleteEvent).old_xml : undefined
}
