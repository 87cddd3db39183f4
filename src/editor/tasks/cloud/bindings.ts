// Widgets go on only with dictionaries and tables that are still there.
import {
  asyncUpdateProjectWidgetCommonAttribute,
  removeInitialRefDictIds,
  removeInitialRefTableIds,
} from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import {
  selectCloudDictList,
  selectCloudTableList,
  selectIsAuthor,
} from '#editor/store/selectors.ts'
import { findCloudBoundWidgets, getCloudBinding } from '#editor/store/widgets/cloudReferences.ts'
import { editorWidgetMap } from '#work/editorWidgetMap.ts'
import type { WidgetRecord } from '#work/records.ts'

import { fetchBoundDictKeys, fetchBoundTableColumns, fetchBoundTableData } from './boundData.ts'
import { fetchCloudSpaceLists } from './lists.ts'
import { showRemovedDataSourcesDialog } from './notices.tsx'

/** Frees the widgets whose data are gone, and gives them. */
export async function checkDataSourceBindings(showsDialog: boolean): Promise<WidgetRecord[]> {
  // A friend who goes back to an earlier version brings the lists of that time.
  if (findBrokenWidgets().length && !(await fetchCloudSpaceLists())) return []
  return freeBrokenWidgets(showsDialog)
}

/** Only for lists that have just been fetched. Others than the widgets of the work may be looked at, too. */
export function freeBrokenWidgets(
  showsDialog: boolean,
  others?: ReadonlyMap<string, WidgetRecord>,
): WidgetRecord[] {
  const broken = findBrokenWidgets(others)
  if (broken.length && showsDialog) showRemovedDataSourcesDialog(broken)
  broken.forEach(unbind)
  return broken
}

function findBrokenWidgets(others: ReadonlyMap<string, WidgetRecord> = new Map()): WidgetRecord[] {
  // Others don't see the data that the author uses since the last save.
  if (!selectIsAuthor(editorStore.getState())) return []
  return findCloudBoundWidgets([...others.values(), ...editorWidgetMap.values()]).filter(
    isSourceMissing,
  )
}

function isSourceMissing(widget: WidgetRecord): boolean {
  const { kind, id } = getCloudBinding(widget)!
  const select = kind === 'dictionary' ? selectCloudDictList : selectCloudTableList
  return select(editorStore.getState()).every((source) => source.id !== id)
}

function unbind(widget: WidgetRecord): void {
  const { kind, key, id, unbound } = getCloudBinding(widget)!
  const remove = kind === 'dictionary' ? removeInitialRefDictIds : removeInitialRefTableIds
  dispatchEditorAction(
    asyncUpdateProjectWidgetCommonAttribute(widget.id, key, unbound, false, true),
  )
  dispatchEditorAction(remove([id]))
}

export async function refreshAndCheckBindings(showsDialog: boolean): Promise<void> {
  const isFetched = await fetchCloudSpaceLists()
  fetchBoundDictKeys()
  fetchBoundTableData()
  fetchBoundTableColumns()
  if (isFetched) freeBrokenWidgets(showsDialog)
}
