// Behind each cloud storage widget is a dictionary in the account of the work's author.
import { toolboxManager } from '#editor/blocklang/toolbox/toolboxManager.ts'
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import { getSavedWorkId } from '#editor/project/isSavedProjectId.ts'
import { projectLoads } from '#editor/project/projectTurns.ts'
import {
  asyncUpdateProjectWidgetCommonAttribute,
  updateEditArea,
} from '#editor/store/actions/creators.ts'
import type { ProjectTasks } from '#editor/store/actions/taskActions.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { selectGlobalWidgetIds, selectIsAuthor } from '#editor/store/selectors.ts'
import {
  type CloudStorageDict,
  type CloudStorageItem,
  getCloudStorageDictItems,
  listCloudStorageDicts,
} from '#editor/tasks/backend/storageDictionaries.ts'
import { createWidgetRecord } from '#editor/tasks/widgets/createWidgetRecord.ts'
import { MAX_CLOUD_STORAGES } from '#editor/tasks/widgets/insertWidget.ts'
import { createWidgetCloudDict } from '#editor/tasks/widgets/storageWidgets.ts'
import { storeWidgetRecord } from '#editor/tasks/widgets/storeWidgetRecord.ts'
import {
  getCloudStorageWidgets,
  getStorageWidgetFields,
  getWidgetById,
  replaceWidgetAttribute,
} from '#work/editorWidgetMap.ts'
import type { WidgetRecord } from '#work/records.ts'
import { getUniqueName } from '#work/uniqueNames.ts'
import { WidgetType } from '#work/widgetTypes.ts'

import { dropCloudWidget, takeCloudName } from './cloudWidgets.ts'
import { queueInformation, showCloudDbLoginDialog } from './notices.tsx'
import { showStoredFields, storeInDict } from './storageFields.ts'

/** Gives each dictionary a widget, and each widget a dictionary. */
export async function reconcileStorageWidgets(): Promise<void> {
  // Taken before the first wait, and asked again after the waits that follow: what was fetched for
  // one project must not end up in the next.
  const isProjectGone = projectLoads.follow()
  const dicts = await listDicts(isProjectGone)
  // No answer isn't an empty list. Going on with an empty one would make each storage widget an
  // orphan, to be dropped or given a new dictionary.
  if (!dicts) return
  // Keeps the order of the dictionaries, so one index fits both arrays. If one of the fetches
  // fails, the whole run ends before a widget is touched.
  const fields = await Promise.all(dicts.map(({ id }) => fetchAllCloudStorageDictItems(id)))
  if (isProjectGone()) return

  // Widgets whose dictionary isn't in the list, such as those that came with a project from
  // elsewhere.
  const orphans = getCloudStorageWidgets().filter(
    ({ attributes }) => !dicts.some(({ id }) => id === attributes.cloudDbId),
  )
  // The last dictionary's widget is made first.
  const adopted = dicts
    .map((dict, index) => () => adoptDict(dict, fields[index]!))
    .reverse()
    .flatMap((adopt) => adopt() ?? [])
  // Others see the author's data, and have no say in them.
  if (selectIsAuthor(editorStore.getState())) {
    // All orphans stay or all go. With a limit of 5, 3 adopted and 2 orphans still fit; with 3
    // orphans, all three are dropped.
    if (orphans.length + adopted.length > MAX_CLOUD_STORAGES) dropOrphans(orphans, adopted.length)
    else if (!(await giveDicts(orphans, adopted, isProjectGone))) return
  }
  // Reached by everybody, author or not, since adopting may have added widgets that the editing
  // area and the toolbox must show.
  dispatchEditorAction(updateEditArea())
  toolboxManager.updateGlobalWidget(selectGlobalWidgetIds(editorStore.getState()))
}

const NOT_AUTHORISED = 40400100

async function listDicts(isProjectGone: () => boolean): Promise<CloudStorageDict[] | undefined> {
  try {
    const dicts = await listCloudStorageDicts(getSavedWorkId())
    // An answer that comes after the project has changed counts as none.
    return isProjectGone() ? undefined : dicts
  } catch (error) {
    // A lost connection leaves an error without a response, hence the optional steps down to the
    // code.
    const { response } = error as { response?: { data?: { code?: unknown } } }
    const isRefused = response?.data?.code === NOT_AUTHORISED && !isProjectGone()
    // The login matters only to a project that has storage widgets; others aren't bothered with
    // it.
    if (isRefused && getCloudStorageWidgets().length) showCloudDbLoginDialog()
    return undefined
  }
}

const PAGE_SIZE = 500

/** The service counts its pages from 1. */
async function fetchAllCloudStorageDictItems(dictId: string): Promise<CloudStorageItem[]> {
  const workId = getSavedWorkId()
  const getPage = (page: number) => getCloudStorageDictItems(dictId, page, PAGE_SIZE, workId)
  const { items, total } = await getPage(1)
  // The first page tells the total, the rest are fetched together. A total of 1200 gives ceil(2.4)
  // - 1 = 2 more pages, numbered 2 and 3. Up to 500 there are none; for 0 the length is -1, which
  // Array.from takes as 0.
  const others = Array.from({ length: Math.ceil(total / PAGE_SIZE) - 1 }, (_, index) => index + 2)
  const pages = await Promise.all(others.map(getPage))
  // Promise.all keeps the order of the pages, whichever comes first.
  return [...items, ...pages.flatMap((page) => page.items)]
}

/** Somebody else who edits the work has changed them. */
export async function fetchStorageFields({
  widgetId,
}: ProjectTasks['ASYNC_FETCH_CLOUD_DATABASE_FIELDS']): Promise<void> {
  const widget = getWidgetById(widgetId)
  if (!widget) return
  const fields = await fetchAllCloudStorageDictItems(widget.attributes.cloudDbId as string)
  // The widget may have been deleted or replaced during the fetch; the fields would then go to the
  // wrong one.
  if (getWidgetById(widgetId) !== widget) return
  dispatchEditorAction(
    asyncUpdateProjectWidgetCommonAttribute(widgetId, 'fields', fields, false, true, false),
  )
}

/** Gives the dictionary's widget; nothing when the editor can't make one. */
function adoptDict(
  { id: cloudDbId, name }: CloudStorageDict,
  fields: readonly CloudStorageItem[],
): WidgetRecord | undefined {
  const known = getCloudStorageWidgets().find(
    ({ attributes }) => attributes.cloudDbId === cloudDbId,
  )
  // A known widget keeps its id and title and only gets the fresh fields.
  if (known) {
    replaceWidgetAttribute(known.id, 'fields', fields)
    return known
  }
  const widget = createWidgetRecord(WidgetType.CLOUD_STORAGE_WIDGET, { x: 0, y: 0 })
  if (!widget) return undefined
  widget.title = name
  // Set before the record is stored and passed on, so that both get a widget that already has its
  // dictionary and fields.
  widget.attributes = { ...widget.attributes, cloudDbId, fields }
  storeWidgetRecord(widget)
  oTHelper.globalWidget?.clientOp.add(widget)
  return widget
}

/** Tells whether all widgets have got their dictionaries: another project may come before. */
async function giveDicts(
  orphans: readonly WidgetRecord[],
  adopted: readonly WidgetRecord[],
  isProjectGone: () => boolean,
): Promise<boolean> {
  // Names that are taken: those of the adopted widgets, and below also each new name given to an
  // orphan, so that two renamed ones don't clash.
  const titles = adopted.map(({ title = '' }) => title)
  const countBefore = titles.length
  for (const widget of orphans) {
    const { title = '' } = widget
    if (titles.includes(title)) {
      const newTitle = getUniqueName(title, titles)
      // Before the dictionary is made, since that is made from the widget.
      takeCloudName(widget, newTitle)
      titles.push(newTitle)
    }
    const dictId = await createWidgetCloudDict(widget)
    if (isProjectGone()) return false
    // The widget is tied to its dictionary before the items are stored. These then come back with
    // the service's ids, which replace the local ones.
    dispatchEditorAction(
      asyncUpdateProjectWidgetCommonAttribute(widget.id, 'cloudDbId', dictId, false, false),
    )
    const fields = getStorageWidgetFields(widget.id)
    const stored = await storeInDict(dictId, { addItems: fields })
    if (isProjectGone()) return false
    showStoredFields(widget.id, fields, stored)
  }
  // The list has grown only if a widget was renamed. One notice covers them all.
  if (titles.length > countBefore) {
    queueInformation('cloudDbNameConflictTitle', 'cloudDbNameConflictDescription')
  }
  return true
}

/**
 * The numbers in the notice are those from before the dropping; they explain why the widgets
 * didn't fit.
 */
function dropOrphans(orphans: readonly WidgetRecord[], selfDbCount: number): void {
  for (const widget of orphans) dropCloudWidget(widget, widget.type)
  queueInformation('cloudDbCountOverflowTitle', 'cloudDbCountOverflowDescription', {
    workDbCount: String(orphans.length),
    selfDbCount: String(selfDbCount),
    maxCount: String(MAX_CLOUD_STORAGES),
  })
}
