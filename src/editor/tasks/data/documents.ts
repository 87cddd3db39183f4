// The keys of storage widgets and the columns of cloud databases.
import {
  clearFieldReferences,
  renameFieldReferences,
} from '#editor/blocklang/references/refreshers.ts'
import { asyncUpdateProjectWidgetCommonAttribute } from '#editor/store/actions/creators.ts'
import type { VariableTasks } from '#editor/store/actions/taskActions.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import type { CloudColumn } from '#editor/store/records.ts'
import { selectProjectId } from '#editor/store/selectors.ts'
import { dropProjectDocuments } from '#editor/tasks/widgets/storageWidgets.ts'
import { getCloudDbWidgets, getStorageWidgetFields } from '#work/editorWidgetMap.ts'
import { clearLocalDocuments } from '#work/localDocuments.ts'

import { hasChangedFields } from './hasChangedFields.ts'

export function updateDocumentFields({
  id,
  fields,
  isEmitOT = true,
}: VariableTasks['ASYNC_UPDATE_DOCUMENT_DATA']): void {
  const before = getStorageWidgetFields(id)
  const isChanged = before.some((field) => {
    const now = fields.find((other) => other.id === field.id)
    return !now || hasChangedFields({ ...field }, { ...now })
  })
  if (!isChanged && before.length === fields.length) return
  // Else the preview would go on with the keys that it has stored.
  clearLocalDocuments(selectProjectId(editorStore.getState()), [id])
  changeAttribute(id, 'fields', fields, isEmitOT)
  showNewNames('DOC_KEYS', before.map(toName), fields.map(toName))
  dropProjectDocuments()
}

const toName = ({ id, key }: { id: string; key: string }) => ({ id, name: key })

export function updateCloudDbColumns({
  id,
  columns,
  isEmitOT = true,
}: VariableTasks['ASYNC_UPDATE_CLOUD_DB_DATA']): void {
  const widget = getCloudDbWidgets().find(({ attributes }) => attributes.cloudDbId === id)
  if (!widget) return
  const before = (widget.attributes.columns ?? []) as typeof columns
  changeAttribute(widget.id, 'columns', columns, isEmitOT)
  // Blocks hold the ids as texts.
  const withTextId = ({ id: columnId, name }: CloudColumn) => ({ id: String(columnId), name })
  showNewNames('COLUMNS', before.map(withTextId), columns.map(withTextId))
  dropProjectDocuments()
}

const changeAttribute = (widgetId: string, key: string, value: unknown, isEmitOT: boolean) =>
  dispatchEditorAction(
    asyncUpdateProjectWidgetCommonAttribute(widgetId, key, value, false, true, isEmitOT),
  )

interface Named {
  id: string
  name: string
}

/** Blocks follow, and ask for another choice where something is gone. */
function showNewNames(
  kind: 'DOC_KEYS' | 'COLUMNS',
  before: readonly Named[],
  after: readonly Named[],
): void {
  const names = new Map(after.map(({ id, name }) => [id, name]))
  for (const { id, name } of before) {
    const newName = names.get(id)
    if (newName === undefined) clearFieldReferences(kind, id)
    else if (newName !== name) renameFieldReferences(kind, id, newName)
  }
}
