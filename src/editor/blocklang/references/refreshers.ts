// Blocks name things of the project by their ids and show their names. When a thing gets another name
// or goes, the blocks of the screen on show follow. Those of other screens do when they are loaded.
import type { Field } from '#blocks/tamber.ts'
import { getCloudDictId, getCloudTableId } from '#work/editorWidgetMap.ts'

import { refreshActorFields } from './actorFields.ts'
import { type DropdownFieldKind, getDropdownFieldTable } from './fieldTable.ts'
import { clearField, getShownBlocks, refreshToolbox } from './shownBlocks.ts'

/** The kind of widgets is their type. */
type Kind = DropdownFieldKind | (string & {})

export function renameFieldReferences(kind: Kind, id: string, text: string): void {
  for (const field of findReferences(kind, id)) field.set_text(text)
  refreshToolbox()
}

/** The blocks ask for another choice. */
export function clearFieldReferences(kind: Kind, ...ids: readonly string[]): void {
  for (const field of findReferences(kind, ...ids)) clearField(field)
  refreshToolbox()
}

export const renameScreenReferences = (screenId: string, title: string): void =>
  renameFieldReferences('SCREEN', screenId, title)

export function renameWidgetReferences(widgetId: string, title: string, type: string): void {
  if (!widgetId || !type) return
  renameFieldReferences(type, widgetId, title)
  if (type === 'ACTOR_WIDGET' || type === 'BRUSH_WIDGET') refreshActorFields()
}

/** The two choices that a list viewer's blocks offer beside the list viewer. */
export function clearListViewerSlotFields(widgetId: string): void {
  for (const kind of ['LIST_VIEWER_WIDGET', 'NEW_LIST_VIEWER_WIDGET']) {
    for (const { source_block: block } of findReferences(kind, widgetId)) {
      clearField(block?.get_field('SLOT_WIDGET'))
      clearField(block?.get_field('ATTRIBUTE'))
    }
  }
}

// Keys and columns lie in blocks of their own, inside a block that names their widget. All new names come at
// once: two keys may have swapped their names.

type NewNames = ReadonlyMap<string, string>

/** An empty new key stands for a key that was removed. */
export function setCloudDocKeyField(widgetId: string, newKeys: NewNames): void {
  for (const field of findInsideBlocksOf('CLOUD_DOC_KEYS', (id) => id === widgetId)) {
    const newKey = newKeys.get(field.get_value())
    if (newKey !== undefined) field.set_value(newKey)
  }
}

export function renameDocKeyFields(
  widgetId: string,
  keys: readonly { id: string; key: string }[],
): void {
  const texts = new Map(keys.map(({ id, key }) => [id, key]))
  showTexts('DOC_KEYS', widgetId, texts)
}

export function renameTableDataColumnFields(
  widgetId: string,
  { header }: { header: Readonly<Record<string, { field: string }>> },
): void {
  const texts = new Map(Object.entries(header).map(([key, { field }]) => [key, field]))
  showTexts('TABLE_DATA_COLUMN', widgetId, texts)
}

export const renameCloudDictKeyFields = (dictId: number | string, newKeys: NewNames): void =>
  renameKeys('CLOUD_DICT_KEYS', (id) => getCloudDictId(id) === dictId, newKeys)

export const renameCloudTableColumnFields = (tableId: number | string, newNames: NewNames): void =>
  renameKeys('CLOUD_TABLE_COLUMNS', (id) => getCloudTableId(id) === tableId, newNames)

function showTexts(kind: Kind, widgetId: string, texts: ReadonlyMap<string, string>): void {
  for (const field of findInsideBlocksOf(kind, (id) => id === widgetId)) {
    field.set_text(texts.get(field.get_value()) ?? field.get_text())
  }
}

function renameKeys(kind: Kind, isOwner: (widgetId: string) => boolean, newNames: NewNames): void {
  for (const field of findInsideBlocksOf(kind, isOwner)) {
    const newName = newNames.get(field.get_value())
    if (newName === undefined) continue
    field.set_value(newName)
    field.set_text(newName)
  }
}

const findReferences = (kind: Kind, ...ids: readonly string[]): Field[] =>
  // Older works hold numbers here.
  findFields(kind).filter((field) => ids.includes(String(field.get_value())))

const findInsideBlocksOf = (kind: Kind, isOwner: (widgetId: string) => boolean): Field[] =>
  findFields(kind).filter(({ source_block }) => {
    const widgetId = source_block?.parent_block?.get_field_value('WIDGET_ID')
    return widgetId && isOwner(widgetId)
  })

/** All fields that may name a thing of the kind. */
function findFields(kind: Kind): Field[] {
  const entry = getDropdownFieldTable()[kind]
  if (!entry) return []
  return getShownBlocks()
    .filter(({ type }) => entry.blocksList.includes(type))
    .flatMap((block) => block.get_field(entry.fieldName) ?? [])
}
