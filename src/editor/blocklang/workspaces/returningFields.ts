import { mapValues } from '#base/records.ts'
import {
  type BaseEvent,
  type ChangeEvent,
  type CreateEvent,
  type DeleteEvent,
  Tamber,
} from '#blocks/tamber.ts'

import { getShownBlocks } from '../references/shownBlocks.ts'
import { getEditorWorkspace } from './editorWorkspace.ts'
import { workspaces } from './workspaceData.ts'

/**
 * Blocks that come back later get the new values in place of the old ones: by undo and redo on all screens, by
 * pasting, and shadow blocks that other blocks cover.
 */
export function replaceReturningFieldValues(
  fieldName: string,
  newValues: ReadonlyMap<unknown, string>,
): void {
  const follow = (value: unknown) => newValues.get(value) ?? value
  const replaceIn = (blocks: Element | undefined) => replaceInXml(blocks, fieldName, newValues)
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
      replaceIn(getBlocksOf(event))
    }
    const json = workspace.getWorkspaceJson()
    const blocks = mapValues(json.blocks, (block) => ({
      ...block,
      shadows: mapValues(block.shadows, (text) => replaceInShadow(text, fieldName, newValues)),
    }))
    workspace.setWorkspaceJson({ ...json, blocks })
  }
  for (const block of getShownBlocks()) {
    for (const { connection } of block.inputList) replaceIn(connection?.get_shadow_dom())
  }
  const copied = getEditorWorkspace()?.runtime_data.clipboard.content
  for (const blocks of [copied].flat()) replaceIn(blocks)
}

/** The same text when there is none of the old values. */
export function replaceInShadow(
  text: string,
  fieldName: string,
  newValues: ReadonlyMap<unknown, string>,
): string {
  const shadow = text.includes(fieldName) ? Tamber.utils.string_to_dom(text) : undefined
  return shadow && replaceInXml(shadow, fieldName, newValues)
    ? Tamber.xml.dom_to_text(shadow)
    : text
}

/** Tells whether there was an old value. */
function replaceInXml(
  blocks: Element | undefined,
  fieldName: string,
  newValues: ReadonlyMap<unknown, string>,
): boolean {
  const fields = [...(blocks?.querySelectorAll(`field[name="${fieldName}"]`) ?? [])]
  const old = fields.filter(({ textContent }) => newValues.has(textContent))
  for (const field of old) field.textContent = newValues.get(field.textContent)!
  return old.length > 0
}

const isFieldChange = (event: BaseEvent): event is ChangeEvent =>
  event.type === 'change' && (event as ChangeEvent).element === 'field'

/** What the event has added or taken away. */
function getBlocksOf(event: BaseEvent): Element | undefined {
  if (event.type === 'create') return (event as CreateEvent)._xml
  return event.type === 'delete' ? (event as DeleteEvent).old_xml : undefined
}
