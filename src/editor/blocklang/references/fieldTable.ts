/*
 * Tells which types of blocks name a kind of thing, and in which field. refreshers.ts looks up the
 * entry of a kind, keeps the shown blocks whose type is in its list and takes the named field from
 * each. getDropdownFieldTable builds the lookup anew at each call from the fixed table and the
 * entries of blockConfigs.ts; for a kind in neither, refreshers.ts finds no fields.
 */
import { getRenameBlocksInfo } from '../blockConfigs.ts'

/** The things of a project that blocks name, beside widgets of each type. */
export const DropdownFieldKind = {
  PRIMITIVE: 'PRIMITIVE',
  ARRAY: 'ARRAY',
  OBJECT: 'OBJECT',
  STORAGE: 'STORAGE',
  BROADCAST: 'BROADCAST',
  SCREEN: 'SCREEN',
  DOC_KEYS: 'DOC_KEYS',
  IMAGE_LIBRARY: 'IMAGE_LIBRARY',
  ICON_LIBRARY: 'ICON_LIBRARY',
  SOUND_LIBRARY: 'SOUND_LIBRARY',
  CLOUD_DATABASE: 'CLOUD_DATABASE',
  CLOUD_DOC_KEYS: 'CLOUD_DOC_KEYS',
  DATA_SOURCE: 'DATA_SOURCE',
  GRID: 'DATABASE_WIDGET',
  COLUMNS: 'COLUMNS',
  CLOUD_DB: 'CLOUD_DB',
  TABLE_DATA_COLUMN: 'TABLE_DATA_COLUMN',
  CLOUD_DICT_KEYS: 'CLOUD_DICT_KEYS',
  CLOUD_TABLE_COLUMNS: 'CLOUD_TABLE_COLUMNS',
} as const
/**
 * Made of the values, not the keys: GRID counts as 'DATABASE_WIDGET'.
 */
export type DropdownFieldKind = (typeof DropdownFieldKind)[keyof typeof DropdownFieldKind]

/** The blocks that name a thing, and the field in which they do. */
interface FieldTableEntry {
  /**
   * Compared with a block's whole type, so a variant with a prefix needs its own item.
   */
  blocksList: string[]
  /**
   * One name serves the whole list; refreshers.ts passes over a block that lacks the field.
   */
  fieldName: string
}

/**
 * The table lists each of these twice, the second time with a prefix, as in
 * new_local_document_get_field_item.
 */
const LOCAL_DOCUMENT_BLOCKS = [
  'local_document_all_key_field_dropdown',
  'local_document_set_field_item',
  'local_document_remove_field_item',
  'local_document_get_field_item',
  'local_document_check_if_field_key_exists',
]

/**
 * Keyed by the values of DropdownFieldKind, which the type Record<string, …> doesn't check: a
 * misspelt key compiles, but its kind finds no blocks. An entry of the same key from
 * getRenameBlocksInfo replaces the one here.
 */
const table: Record<string, FieldTableEntry> = {
  PRIMITIVE: {
    blocksList: ['variables_get', 'variables_set', 'variables_change'],
    fieldName: 'VAR',
  },
  ARRAY: { blocksList: ['array_get'], fieldName: 'ARRAY' },
  OBJECT: { blocksList: ['object_get'], fieldName: 'OBJECT' },
  BROADCAST: { blocksList: ['broadcast_input'], fieldName: 'BROADCAST' },
  DOC_KEYS: {
    blocksList: [...LOCAL_DOCUMENT_BLOCKS, ...LOCAL_DOCUMENT_BLOCKS.map((type) => `new_${type}`)],
    fieldName: 'DOC_KEYS',
  },
  IMAGE_LIBRARY: { blocksList: ['image_file_list_dropdown'], fieldName: 'IMAGE_FILE_ID' },
  ICON_LIBRARY: { blocksList: ['icon_file_list_dropdown'], fieldName: 'ICON_FILE_ID' },
  SOUND_LIBRARY: { blocksList: ['audio_sound_file_list_dropdown'], fieldName: 'SOUND_FILE_ID' },
  CLOUD_DOC_KEYS: { blocksList: ['cloud_document_all_key_field_dropdown'], fieldName: 'DOC_KEYS' },
  DATA_SOURCE: { blocksList: ['data_source_get'], fieldName: 'DATA_SOURCE' },
  DATABASE_WIDGET: { blocksList: ['data_source_get'], fieldName: 'DATA_SOURCE' },
  COLUMNS: { blocksList: ['cloudDB_all_column_dropdown'], fieldName: 'COLUMNS' },
  CLOUD_DB: {
    blocksList: [
      'cloudDB_insert',
      'cloudDB_delete',
      'cloudDB_update',
      'cloudDB_query_by_column',
      'cloudDB_query_by_count',
    ],
    fieldName: 'WIDGET_ID',
  },
  TABLE_DATA_COLUMN: { blocksList: ['table_data_column_field_dropdown'], fieldName: 'COLUMN' },
  CLOUD_DICT_KEYS: { blocksList: ['cloud_dict_all_key_dropdown'], fieldName: 'KEYS' },
  CLOUD_TABLE_COLUMNS: { blocksList: ['cloudTable_all_column_dropdown'], fieldName: 'COLUMNS' },
}

/** Also knows screens and all widget types that are registered now. */
export const getDropdownFieldTable = (): Record<string, FieldTableEntry | undefined> => ({
  ...table,
  ...getRenameBlocksInfo(),
})
