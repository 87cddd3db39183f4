// A project file from the disk may use data of somebody else. Its widgets get copies that belong to the user.
import { createTurns } from '#base/turns.ts'
import { projectLoads } from '#editor/project/projectTurns.ts'
import {
  asyncFetchCloudSpaceList,
  asyncUpdateProjectWidgetCommonAttribute,
  updateEditArea,
} from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { selectUserInfo } from '#editor/store/selectors.ts'
import {
  type CloudBinding,
  findCloudBoundWidgets,
  getCloudBinding,
} from '#editor/store/widgets/cloudReferences.ts'
import { readCloudFailure } from '#services/cloudReplies.ts'
import { copyCloudDicts, copyCloudTables } from '#services/cloudSpaceClient.ts'
import { getWidgetById, loadedWidgetMap } from '#work/editorWidgetMap.ts'
import type { WidgetRecord } from '#work/records.ts'

import { freeBrokenWidgets } from './bindings.ts'
import { fetchBoundDictKeys, fetchBoundTableColumns, fetchBoundTableData } from './boundData.ts'
import { fetchCloudSpaceLists, forgetCloudSpaceLists } from './lists.ts'
import {
  queueDataSourceErrorDialog,
  queueDataSourceLimitDialog,
  showCloudSpaceLoginDialog,
  tellCloudDataWait,
} from './notices.tsx'

type Id = number | string

const SOURCES = {
  dictionary: { copy: copyCloudDicts, limitCode: 40400903 },
  table: { copy: copyCloudTables, limitCode: 40400927 },
} as const

/** One run after another: a second one at the same time would make copies of its own. */
const inTurn = createTurns()

export const rebindLoadedWidgets = (): Promise<void> => inTurn(rebind)

async function rebind(): Promise<void> {
  if (!loadedWidgetMap.size) return
  if (!selectUserInfo(editorStore.getState())) return showCloudSpaceLoginDialog()
  const isProjectGone = projectLoads.follow()
  // First: data that have become the user's own since the last look need no copy.
  if (!(await fetchCloudSpaceLists())) return isProjectGone() ? undefined : tellCloudDataWait()
  if (isProjectGone()) return
  const broken = freeBrokenWidgets(false, loadedWidgetMap)
  const isBroken = ({ id }: WidgetRecord) => broken.some((widget) => widget.id === id)
  /** The ids that widgets use from now on, by those in the file, where they differ. */
  const newIds = new Map<string, Id>()
  const missing: WidgetRecord[] = []
  const beyondLimit: { kind: CloudBinding['kind']; widgets: WidgetRecord[] }[] = []
  /** Widgets whose copies failed without a word of the service: the next save tries again. */
  const waiting = new Set<WidgetRecord>()

  for (const kind of ['dictionary', 'table'] as const) {
    const widgets = findLoadedWidgets().filter(
      (widget) => getCloudBinding(widget)?.kind === kind && isBroken(widget),
    )
    if (!widgets.length) continue
    const { copies, failure } = await copySources(kind, widgets)
    if (isProjectGone()) return
    const isBeyondLimit = failure?.code === SOURCES[kind].limitCode
    if (isBeyondLimit) beyondLimit.push({ kind, widgets })
    else if (failure && !failure.code) widgets.forEach((widget) => waiting.add(widget))
    else if (failure) queueDataSourceErrorDialog(failure.msg ?? '', widgets)
    for (const widget of widgets) {
      const { id, unbound } = getCloudBinding(widget)!
      const copyId = copies?.[id]
      if (copyId === 'DB_NOT_EXIST') missing.push(widget)
      if (copyId === 'DB_NOT_EXIST' || isBeyondLimit) newIds.set(widget.id, unbound)
      else if (copyId) newIds.set(widget.id, Number(copyId))
    }
  }
  if (missing.length) queueDataSourceErrorDialog('cloudSpace.dataSourceNotExist', missing)
  for (const { kind, widgets } of beyondLimit) queueDataSourceLimitDialog(kind, widgets)
  // The lists lack the copies: a check would free the widgets again.
  forgetCloudSpaceLists()
  bindLoadedWidgets(newIds, waiting)
  if (waiting.size) tellCloudDataWait()
  fetchBoundDictKeys()
  fetchBoundTableColumns()
  dispatchEditorAction(asyncFetchCloudSpaceList())
  fetchBoundTableData()
  dispatchEditorAction(updateEditArea())
}

function bindLoadedWidgets(
  newIds: ReadonlyMap<string, Id>,
  waiting: ReadonlySet<WidgetRecord>,
): void {
  for (const widget of findLoadedWidgets().filter((widget) => !waiting.has(widget))) {
    loadedWidgetMap.delete(widget.id)
    const { key, id } = getCloudBinding(widget)!
    const shown = getWidgetById(widget.id)
    // The user may have chosen something meanwhile.
    if (!shown || getCloudBinding(shown)) continue
    const newId = newIds.get(widget.id) ?? id
    dispatchEditorAction(asyncUpdateProjectWidgetCommonAttribute(widget.id, key, newId))
  }
}

const findLoadedWidgets = () => findCloudBoundWidgets(loadedWidgetMap.values())

async function copySources(kind: CloudBinding['kind'], widgets: readonly WidgetRecord[]) {
  const ids = new Set(widgets.map((widget) => getCloudBinding(widget)!.id))
  const answer = await tryToCopy(kind, [...ids])
  // A request may get lost.
  return answer.failure && !answer.failure.code ? tryToCopy(kind, [...ids]) : answer
}

async function tryToCopy(kind: CloudBinding['kind'], ids: Id[]) {
  try {
    return { copies: await SOURCES[kind].copy(ids) }
  } catch (error) {
    const { message } = error as Error
    return { failure: readCloudFailure({ message }) ?? { msg: message } }
  }
}
