// The fields of a cloud storage widget are the items of its dictionary.
import { setCloudDocKeyField } from '#editor/blocklang/references/refreshers.ts'
import { getSavedWorkId } from '#editor/project/isSavedProjectId.ts'
import { asyncUpdateProjectWidgetCommonAttribute } from '#editor/store/actions/creators.ts'
import type { ProjectTasks } from '#editor/store/actions/taskActions.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'
import {
  type CloudStorageChanges,
  migrateCloudStorageDicts,
  storeCloudStorageDictValues,
  type StoredChanges,
} from '#editor/tasks/backend/storageDictionaries.ts'
import { hasChangedFields } from '#editor/tasks/data/hasChangedFields.ts'
import { getStorageWidgetFields, getWidgetById } from '#work/editorWidgetMap.ts'
import type { LocalDocumentItem } from '#work/localDocuments.ts'
import { WidgetType } from '#work/widgetTypes.ts'

type Fields = readonly LocalDocumentItem[]

export async function updateStorageFields({
  widgetId,
  fields,
  setBlockValue,
}: ProjectTasks['ASYNC_UPDATE_CLOUD_DATABASE_FIELDS']): Promise<void> {
  const widget = getWidgetById(widgetId)
  if (widget?.type !== WidgetType.CLOUD_STORAGE_WIDGET) return
  // Read before anything is stored or shown: the old keys are needed at the end, when the widget
  // already has the new fields.
  const before = getStorageWidgetFields(widgetId)
  const changes = compareFields(before, fields)
  const isChanged = Object.values(changes).some((items) => items.length)
  const dictId = widget.attributes.cloudDbId as string
  let stored: StoredChanges = {}
  // The widget gets its fields only after this. If storing throws, the widget and the blocks stay
  // as they were.
  if (isChanged) stored = await storeInDict(dictId, changes)
  // Also without a change: the last copy may have failed.
  else copyForPreview(dictId, getSavedWorkId())
  // The widget is deleted, or another project is open.
  if (getWidgetById(widgetId) !== widget) return
  // Runs without a change, too: stored is then empty, and the fields go in with the ids they came
  // with.
  showStoredFields(widgetId, fields, stored)

  const { addItems = [], deleteItems = [] } = stored
  // Just for a single new item is it clear which key the block should take.
  if (addItems.length === 1) setBlockValue?.(addItems[0]!.key)
  // Old key to new key, for the blocks that name a field. Renaming "a" to "b" gives a → b, a
  // deleted "a" gives a → '', and an edit of the value alone maps the key to itself.
  const newKeys = new Map(changes.editItems.map(({ id, key }) => [keyOf(before, id), key]))
  // Goes by the deletions in the service's answer, not by those asked for, so a key that wasn't
  // reported as deleted isn't emptied in the blocks.
  for (const id of deleteItems) newKeys.set(keyOf(before, id), '')
  setCloudDocKeyField(widgetId, newKeys)
}

/**
 * Matches by id, so a new key under an old id is an edit, not a deletion with an addition. New
 * items go without their local id, as the service assigns one.
 */
function compareFields(before: Fields, after: Fields) {
  const find = (fields: Fields, id: string) => fields.find((field) => field.id === id)
  return {
    addItems: after
      .filter(({ id }) => !find(before, id))
      .map(({ key, value, type }) => ({ key, value, type })),
    editItems: after.filter((field) => {
      const old = find(before, field.id)
      return old && hasChangedFields({ ...field }, { ...old })
    }),
    deleteItems: before.filter(({ id }) => !find(after, id)).map(({ id }) => id),
  }
}

/**
 * Ids in the service's answer may be numbers while the fields have strings: 7 must find "7". An
 * unknown id gives an empty key.
 */
const keyOf = (fields: Fields, id: number | string) =>
  fields.find((field) => field.id === String(id))?.key ?? ''

/**
 * Kinds of change that the caller leaves out count as empty. The copy starts after the values are
 * stored, so that it has them; an answer without content becomes an empty object.
 */
export async function storeInDict(
  dictId: string,
  changes: Partial<CloudStorageChanges>,
): Promise<StoredChanges> {
  const workId = getSavedWorkId()
  const none = { addItems: [], editItems: [], deleteItems: [] }
  const stored = await storeCloudStorageDictValues(dictId, { ...none, ...changes }, workId)
  copyForPreview(dictId, workId)
  return stored ?? {}
}

/** Nobody waits for the copy. */
const copyForPreview = (dictId: string, workId: string | undefined): void =>
  void migrateCloudStorageDicts([dictId], 2, 0, workId).catch(console.error)

/** New items have ids from the service: later changes name them by these. */
export function showStoredFields(widgetId: string, fields: Fields, stored: StoredChanges): void {
  // The key is the link between a field and its new id: if the answer has id 12 for key "score",
  // the field "score" gets "12". Fields whose key isn't among the added items keep their id.
  const ids = new Map(stored.addItems?.map(({ id, key }) => [key, String(id)]))
  const withIds = fields.map((field) => ({ ...field, id: ids.get(field.key) ?? field.id }))
  dispatchEditorAction(
    asyncUpdateProjectWidgetCommonAttribute(widgetId, 'fields', withIds, false, true),
  )
}
