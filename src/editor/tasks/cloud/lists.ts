// Which dictionaries and tables in the cloud the open work can use.
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import {
  asyncUpdateCloudDictList,
  asyncUpdateCloudTableList,
  updateCloudSpaceDictList,
  updateCloudSpaceTableList,
} from '#editor/store/actions/creators.ts'
import type { CloudSpaceTasks } from '#editor/store/actions/taskActions.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { selectIsAuthor, selectProjectId } from '#editor/store/selectors.ts'
import { getCloudDictList, getCloudTableList } from '#services/cloudSpaceClient.ts'

let newest: Promise<boolean> | undefined

/** Tells whether the lists have come. Whoever has asked earlier waits for the newest answer, too. */
export function fetchCloudSpaceLists(): Promise<boolean> {
  const isNewest = () => newest === fetching
  const fetching: Promise<boolean> = fetchLists(isNewest).then((isStored) =>
    isNewest() ? isStored : (newest ?? false),
  )
  newest = fetching
  return fetching
}

async function fetchLists(isNewest: () => boolean): Promise<boolean> {
  const workId = getOthersWorkId()
  try {
    const [dicts, tables] = await Promise.all([getCloudDictList(workId), getCloudTableList(workId)])
    if (!dicts || !tables) throw new Error('the service has sent no lists')
    if (!isNewest() || getOthersWorkId() !== workId) return false
    const { cloudDictList, cloudTableList } = editorStore.getState().cloudSpace
    const isAuthor = selectIsAuthor(editorStore.getState())
    const dictList = isAuthor ? dicts : addShared(dicts, cloudDictList)
    const tableList = isAuthor ? tables : addShared(tables, cloudTableList)
    dispatchEditorAction(asyncUpdateCloudDictList(dictList, isAuthor))
    dispatchEditorAction(asyncUpdateCloudTableList(tableList, isAuthor))
    return true
  } catch (error) {
    console.error(error)
    return false
  }
}

/** Answers to others lack data that the author uses since the last save: they have these from the shared document. */
const addShared = <Source extends { id: number | string }>(
  fetched: readonly Source[],
  shared: readonly Source[],
): Source[] => [...fetched, ...shared.filter(({ id }) => !fetched.some((one) => one.id === id))]

/** Authors use whatever they have, all others only what the work refers to. */
export function getOthersWorkId(): string | undefined {
  const state = editorStore.getState()
  return selectIsAuthor(state) ? undefined : selectProjectId(state)
}

/** The lists of one user say nothing of what another user's work can use. */
export function forgetCloudSpaceLists(): void {
  // Nor does an answer that is still to come.
  newest = undefined
  dispatchEditorAction(updateCloudSpaceDictList([]))
  dispatchEditorAction(updateCloudSpaceTableList([]))
}

export function updateDictList({
  list,
  isEmitOT,
}: CloudSpaceTasks['ASYNC_UPDATE_CLOUD_DICT_LIST']): void {
  dispatchEditorAction(updateCloudSpaceDictList(list))
  if (isEmitOT) oTHelper.cloudSpace?.clientOp.updateCloudDictList(list)
}

export function updateTableList({
  list,
  isEmitOT,
}: CloudSpaceTasks['ASYNC_UPDATE_CLOUD_TABLE_LIST']): void {
  dispatchEditorAction(updateCloudSpaceTableList(list))
  if (isEmitOT) oTHelper.cloudSpace?.clientOp.updateCloudTableList(list)
}
