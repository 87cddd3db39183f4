// The keys, columns and rows of what the work's widgets use in the cloud. Blocks and list viewers follow them.
import {
  clearFieldReferences,
  renameCloudDictKeyFields,
  renameCloudTableColumnFields,
} from '#editor/blocklang/references/refreshers.ts'
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import { projectOpenings } from '#editor/project/projectTurns.ts'
import {
  asyncFetchCloudDictKeysDetail,
  asyncFetchCloudTableColumnsDetail,
  asyncFetchCloudTableData,
  asyncUpdateCloudDictKeysDetail,
  asyncUpdateCloudTableColumnsDetail,
  asyncUpdateProjectWidgetCommonAttribute,
  showCommonToastInfo,
  updateCloudDictKeysDetail,
  updateCloudTableColumnList,
  updateCloudTableData,
  updateCloudTableListColumns,
} from '#editor/store/actions/creators.ts'
import type { CloudSpaceTasks } from '#editor/store/actions/taskActions.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import type { CloudDictKey } from '#editor/store/records.ts'
import {
  selectCloudDictKeysList,
  selectCloudTableColumnList,
  selectIsAuthor,
  selectOtCollWorkId,
} from '#editor/store/selectors.ts'
import {
  findCloudBoundWidgets,
  getCloudBinding,
  getUsedCloudDictIds,
  getUsedCloudTableIds,
} from '#editor/store/widgets/cloudReferences.ts'
import { unbindSlots } from '#editor/tasks/widgets/listViewerSlots.ts'
import { readCloudFailure } from '#services/cloudReplies.ts'
import {
  getCloudDictDetail,
  getCloudDictKeys,
  getCloudTableData,
  getCloudTableDataOfWork,
  getCloudTableDetail,
  getCloudTableDetailOfWork,
} from '#services/cloudSpaceClient.ts'
import { editorWidgetMap } from '#work/editorWidgetMap.ts'
import { isListViewer, type TemplateSlotMap } from '#work/listViewerTemplates.ts'

import { getOthersWorkId } from './lists.ts'

/**
 * Keeps the keys, columns and rows of bound cloud data up to date in the store. The functions for
 * bound widgets dispatch one fetch task for each distinct id, and the fetch functions answer these
 * tasks. Fetched keys and columns then pass through an update task, which stores them, can send
 * them to co-editors and mends what refers to removed or renamed names. Fetched rows go directly
 * to the store and the co-editors. An answer is dropped when its project has gone in the meantime.
 */
type Id = number | string
type Request<Type extends keyof CloudSpaceTasks> = CloudSpaceTasks[Type]

// Each of these requests goes on by itself.

export function fetchBoundDictKeys(): void {
  for (const id of distinct(getUsedCloudDictIds())) {
    dispatchEditorAction(asyncFetchCloudDictKeysDetail(id))
  }
}

export function fetchBoundTableColumns(): void {
  for (const id of distinct(getUsedCloudTableIds())) {
    dispatchEditorAction(asyncFetchCloudTableColumnsDetail(id, false))
  }
}

/** Only list viewers show rows. */
export function fetchBoundTableData(): void {
  const viewers = findCloudBoundWidgets(editorWidgetMap.values()).filter(isListViewer)
  // Two viewers of table 7 cause one request. The assertion holds because the viewers come from
  // findCloudBoundWidgets.
  for (const id of distinct(viewers.map((viewer) => getCloudBinding(viewer)!.id))) {
    dispatchEditorAction(asyncFetchCloudTableData(id))
  }
}

/**
 * The numeric comparison puts 9 before 10; the default sort compares text and would put 10 first.
 */
const distinct = (ids: readonly Id[]) => [...new Set(ids)].sort((a, b) => Number(a) - Number(b))

export async function fetchDictKeys({
  id,
  showToast = false,
}: Request<'ASYNC_FETCH_CLOUD_DICT_KEYS_DETAIL'>): Promise<void> {
  const workId = getSharedWorkId()
  // Must be taken before the request starts, so that the check after the await can tell whether
  // the project was left while waiting.
  const isProjectGone = projectOpenings.follow()
  try {
    const keys = await (workId ? getCloudDictKeys(id, workId) : getCloudDictDetail(id))
    // An empty array is a real answer and goes on, which clears the keys of the dictionary. Only a
    // missing answer stops here.
    if (!keys || isProjectGone()) return
    dispatchEditorAction(asyncUpdateCloudDictKeysDetail(id, keys, true))
  } catch (error) {
    if (showToast) showFailure(error)
  }
}

export async function fetchTableColumns({
  id,
  showToast = false,
}: Request<'ASYNC_FETCH_CLOUD_TABLE_COLUMNS_DETAIL'>): Promise<void> {
  const workId = getOthersWorkId()
  const isProjectGone = projectOpenings.follow()
  try {
    const table = await (workId ? getCloudTableDetailOfWork(id, workId) : getCloudTableDetail(id))
    if (!table || isProjectGone()) return
    // Only the columns of the table's detail are passed on; the update task compares them with the
    // stored ones.
    dispatchEditorAction(asyncUpdateCloudTableColumnsDetail(id, table.columns, true))
  } catch (error) {
    if (showToast) showFailure(error)
  }
}

export async function fetchTableRows({
  id,
}: Request<'ASYNC_FETCH_CLOUD_TABLE_DATA'>): Promise<void> {
  const workId = getSharedWorkId()
  const isProjectGone = projectOpenings.follow()
  try {
    const rows = await (workId ? getCloudTableDataOfWork(id, workId) : getCloudTableData(id))
    if (!rows || isProjectGone()) return
    // Rows have no names that blocks could refer to, so they need no comparison with the earlier
    // ones and no update task.
    dispatchEditorAction(updateCloudTableData(id, rows))
    oTHelper.cloudSpace?.clientOp.updateCloudTableData(id, rows)
  } catch {
    // The list viewer shows the rows that it had.
  }
}

/** Somebody else's work, which the user helps to build. */
function getSharedWorkId(): string | null {
  const state = editorStore.getState()
  return selectIsAuthor(state) ? null : selectOtCollWorkId(state)
}

/**
 * Shows the explanation that readCloudFailure finds for the error's message, or else the message
 * as it is.
 */
function showFailure(error: unknown): void {
  const { message } = error as Error
  const explained = readCloudFailure({ message })?.msg ?? message
  dispatchEditorAction(showCommonToastInfo({ type: 'error', message: explained }))
}

export function updateDictKeys({
  id,
  data,
  isEmitOT = true,
}: Request<'ASYNC_UPDATE_CLOUD_DICT_KEYS_DETAIL'>): void {
  // Has to be read before the dispatch below: afterwards the store holds the new keys, and the
  // comparison would find nothing removed or renamed. A dictionary that wasn't stored yet gives
  // undefined, which compareNames takes as an empty list.
  const before = selectCloudDictKeysList(editorStore.getState()).find((dict) => dict.id === id)
  dispatchEditorAction(updateCloudDictKeysDetail(id, data))
  if (isEmitOT) oTHelper.cloudSpace?.clientOp.updateCloudDictKeys(id, data)
  // A dictionary key has its name in the field key, so both lists are brought into the form that
  // compareNames shares with table columns.
  const toName = (item: CloudDictKey) => ({ id: item.id, name: item.key })
  const { removed, newNames } = compareNames(before?.data.map(toName), data.map(toName))
  // Clearing goes by name and must come before renaming. If key 1 named a is removed while key 2
  // changes from b to a, the reverse order would first turn the references to b into a and then
  // clear them too.
  if (removed.length) clearFieldReferences('CLOUD_DICT_KEYS', ...removed.map(({ name }) => name))
  renameCloudDictKeyFields(id, newNames)
}

export function updateTableColumns({
  id,
  columns,
  isEmitOT = true,
}: Request<'ASYNC_UPDATE_CLOUD_TABLE_COLUMNS_DETAIL'>): void {
  // As with the dictionary keys, the old columns must be read before the new ones are stored.
  const before = selectCloudTableColumnList(editorStore.getState()).find((table) => table.id === id)
  dispatchEditorAction(updateCloudTableColumnList(id, columns))
  // The store holds the columns in two places, the column list and the table list, and both have
  // to get the same ones.
  dispatchEditorAction(updateCloudTableListColumns(id, columns))
  if (isEmitOT) oTHelper.cloudSpace?.clientOp.updateCloudTableColumns(id, columns)
  const { removed, newNames } = compareNames(before?.columns, columns)
  // Blocks refer to a column by its name, list viewers by its id, so a removed column has to be
  // cleared in both ways.
  if (removed.length) {
    clearFieldReferences('CLOUD_TABLE_COLUMNS', ...removed.map(({ name }) => name))
    clearRemovedColumnBindings(id, removed)
  }
  renameCloudTableColumnFields(id, newNames)
}

interface Named {
  id: Id
  name: string
}

/** The removed items, and the new names by the old ones. */
function compareNames(before: readonly Named[] = [], after: readonly Named[]) {
  // Items are matched by id. With 1 a, 2 b, 3 c before and 1 x, 2 b, 4 d after, removed holds 3 c
  // and newNames maps a to x. The added 4 d appears in neither.
  const names = new Map(after.map(({ id, name }) => [id, name]))
  const removed = before.filter(({ id }) => !names.has(id))
  const newNames = new Map<string, string>()
  for (const { id, name } of before) {
    // A removed item has no new name and falls back to its own, so it isn't taken for a renamed
    // one.
    const newName = names.get(id) ?? name
    if (newName !== name) newNames.set(name, newName)
  }
  return { removed, newNames }
}

function clearRemovedColumnBindings(tableId: Id, removed: readonly Named[]): void {
  const isGone = (columnId: Id) => removed.some(({ id }) => id === columnId)
  for (const viewer of findCloudBoundWidgets(editorWidgetMap.values()).filter(isListViewer)) {
    // The removed ids belong to this table alone; viewers of other tables keep their slots.
    if (getCloudBinding(viewer)!.id !== tableId) continue
    const slots = viewer.attributes.templateSlotMap as TemplateSlotMap | undefined
    // A viewer without slots, or with none bound to a removed column, is left alone, which spares
    // an update of its attributes.
    if (!Object.values(slots ?? {}).some(({ dataBindings }) => isGone(dataBindings))) continue
    dispatchEditorAction(
      asyncUpdateProjectWidgetCommonAttribute(
        viewer.id,
        'templateSlotMap',
        unbindSlots(slots, isGone),
        false,
        true,
      ),
    )
  }
}
