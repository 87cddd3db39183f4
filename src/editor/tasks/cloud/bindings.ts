// Widgets go on only with dictionaries and tables that are still there.
import {
  asyncUpdateProjectWidgetCommonAttribute,
  removeInitialRefDictIds,
  removeInitialRefTableIds,
} from '#editor/store/actions/creators.ts'
import { NOT_FETCHED } from '#editor/store/cloudSpace.ts'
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

/** Frees the widgets whose data are gone, and gives them. Others than those of the work may be looked at, too. */
export async function checkDataSourceBindings(
  showsDialog: boolean,
  others: ReadonlyMap<string, WidgetRecord> = new Map(),
): Promise<WidgetRecord[]> {
  // Others don't see the data that the author uses since the last save.
  if (!selectIsAuthor(editorStore.getState())) return []
  const findBound = () => findCloudBoundWidgets([...others.values(), ...editorWidgetMap.values()])
  if (findBound().some((widget) => !getSources(widget))) await fetchCloudSpaceLists()
  const broken = findBound().filter((widget) => {
    const { id } = getCloudBinding(widget)!
    // Without a list nothing shows that the source is gone.
    return getSources(widget)?.every((source) => source.id !== id)
  })
  if (broken.length && showsDialog) showRemovedDataSourcesDialog(broken)
  broken.forEach(unbind)
  return broken
}

/** All that the widget could use; nothing while nobody has fetched them. */
function getSources(widget: WidgetRecord) {
  const isDictionary = getCloudBinding(widget)?.kind === 'dictionary'
  const select = isDictionary ? selectCloudDictList : selectCloudTableList
  const sources = select(editorStore.getState())
  return sources === NOT_FETCHED ? undefined : sources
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
  if (isFetched) await checkDataSourceBindings(showsDialog)
}
