// What the saved blocks of all screens tell. Save the screen on show before you ask.
import { mapValues } from '#base/records.ts'
import type { I } from '#blocks/tamber.ts'

import { getTopBlockMap } from '../blockConfigs.ts'
import { getTopBlock } from './getTopBlock.ts'
import { workspaces } from './workspaceData.ts'

/** Blocks that reach the cloud: a work with them needs its services. */
const CLOUD_BLOCKS: Record<string, readonly string[] | undefined> = {
  cloudRoom: [
    'room_create_room',
    'room_create_nickname',
    'room_get_room_list',
    'room_enter_room',
    'room_send_message',
  ],
  cloudStorage: [
    'cloud_document_set_field_item',
    'cloud_document_remove_field_item',
    'cloud_document_clear_all_field_items',
    'cloud_document_get_field_item',
    'cloud_document_get_field_key_count',
    'cloud_document_get_all_field_keys',
    'cloud_document_check_if_field_key_exists',
  ],
  cloudDB: [
    'cloudDB_insert',
    'cloudDB_delete',
    'cloudDB_update',
    'cloudDB_query_by_column',
    'cloudDB_query_by_count',
    'cloudDB_error',
  ],
  cloudDict: [
    'cloud_space_dict_on_error',
    'cloud_space_dict_set_key_value',
    'cloud_space_dict_delete_key',
    'cloud_space_dict_get_key_value',
    'cloud_space_dict_get_key_count',
    'cloud_space_dict_get_all_keys',
    'cloud_space_dict_clear_data',
  ],
  cloudTable: [
    'cloudTable_insert',
    'cloudTable_delete',
    'cloudTable_update',
    'cloudTable_query_by_column',
    'cloudTable_query_by_count',
    'cloudTable_clear_all',
  ],
}

export const hasCloudBlock = (family = 'cloudRoom'): boolean =>
  hasBlockByList(CLOUD_BLOCKS[family] ?? [])

export const hasBlockByList = (types: readonly string[]): boolean =>
  findScreens(({ type }) => types.includes(type)).length > 0

/** The screens with a block whose field has this value. */
export const checkOtherScreenFieldValueIsSelected = (fieldName: string, value: string): string[] =>
  findScreens(({ fields }) => fields[fieldName] === value)

const findScreens = (test: (block: I.BlockJson) => boolean): string[] =>
  [...workspaces.values()]
    .filter((workspace) => Object.values(workspace.getWorkspaceJson().blocks).some(test))
    .map((workspace) => workspace.getScreenId())

/** In these fields blocks name the variable, list, dictionary, widget or screen that they are about. */
const CHOICES = ['VAR', 'ARRAY', 'OBJECT', 'WIDGET_ID', 'SCREEN_ID']

/** The blocks of the program that still show "?" there: nothing has the id. */
export const findOpenChoices = (
  isKnown: (id: string) => boolean,
): { screenId: string; blockId: string }[] =>
  [...workspaces.values()].flatMap((workspace) => {
    const { blocks } = workspace.getWorkspaceJson()
    return Object.values(blocks)
      .filter(({ fields }) => CHOICES.some((name) => fields[name] && !isKnown(fields[name])))
      .filter((block) => !block.disabled && isInProgram(getTopBlock(blocks, block.id)))
      .map(({ id }) => ({ screenId: workspace.getScreenId(), blockId: id }))
  })

const isInProgram = (top: I.BlockJson): boolean =>
  top.type === 'procedures_2_defnoreturn' || getTopBlockMap().has(top.type)

/**
 * Like `replaceFieldValues` for blocks that aren't on the page. Gives the new values of those that change, by
 * the ids of the blocks.
 */
export function replaceStoredFieldValues(
  screenId: string,
  blockType: string,
  fieldName: string,
  newValues: ReadonlyMap<string, string>,
): Map<string, string> {
  const changed = new Map<string, string>()
  const workspace = workspaces.get(screenId)
  if (!workspace) return changed
  const json = workspace.getWorkspaceJson()
  const blocks = mapValues(json.blocks, (block, id) => {
    const newValue = block.type === blockType && newValues.get(block.fields[fieldName]!)
    if (!newValue) return block
    changed.set(id, newValue)
    return { ...block, fields: { ...block.fields, [fieldName]: newValue } }
  })
  if (changed.size) workspace.setWorkspaceJson({ ...json, blocks })
  return changed
}
