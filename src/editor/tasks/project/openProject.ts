// Every project that the editor shows comes in here.
import { trackEvent } from '#base/analytics.ts'
import { isDeepEqual } from '#base/deepValues.ts'
import { generateId } from '#base/ids.ts'
import { removeEditorQueryParams, setEditorWorkId } from '#base/urls.ts'
import { setCurrentProjectId } from '#editor/blocklang/workspaces/compile.ts'
import { visibleBlocks } from '#editor/coedit/blocks/screenBlocks.ts'
import { coEditSession } from '#editor/coedit/session.ts'
import { inProjectTurn, projectOpenings, savedProjects } from '#editor/project/projectTurns.ts'
import { type ProjectJson, serializeProject } from '#editor/project/savedProject.ts'
import {
  asyncCheckWidgetDataSourcesValid,
  asyncInitialCloudDbData,
  asyncInitialCloudDbWidget,
  asyncInitialCloudSpaceData,
  clearConsoleMessage,
  clearDataWatchValue,
  clearProject,
  initialOtState,
  openConfirmDialog,
  removeFloatIcon,
  replaceProjectId,
  setCollWorkId,
  setIsAuthor,
  setProjectEditPermission,
  setProjectJsonFrom,
  setProjectLastSavedTime,
  setProjectModified,
  setProjectOpenFinished,
  setProjectSource,
  updateInitialRefDictIds,
  updateInitialRefTableIds,
  updateProjectKzbUrl,
} from '#editor/store/actions/creators.ts'
import type { CreateProjectOptions, ProjectTasks } from '#editor/store/actions/taskActions.ts'
import { initDataWatch } from '#editor/store/dataWatch/initDataWatch.ts'
import {
  readDataWatchCache,
  removeDataWatchCache,
  restoreWatchedEntries,
} from '#editor/store/dataWatch/watchedEntries.ts'
import { dispatchEditorAction, editorStore, getEditorLanguage } from '#editor/store/editorStore.ts'
import { EditPermission, ProjectSourceTag } from '#editor/store/enumerations.ts'
import { getEditorMessage } from '#editor/store/getEditorMessage.ts'
import type { TaskHandlers } from '#editor/store/handlerTask.ts'
import type { ProjectSource } from '#editor/store/records.ts'
import { selectIsAuthor, selectProjectScreens } from '#editor/store/selectors.ts'
import { getUsedCloudDictIds, getUsedCloudTableIds } from '#editor/store/widgets/cloudReferences.ts'
import {
  fetchBoundDictKeys,
  fetchBoundTableColumns,
  fetchBoundTableData,
} from '#editor/tasks/cloud/boundData.ts'
import { forgetCloudSpaceLists } from '#editor/tasks/cloud/lists.ts'
import { courseVideoLoader } from '#editor/tasks/courseVideo/courseVideoLoader.tsx'
import { endUploads } from '#editor/tasks/uploads/uploadWorkResources.ts'
import { DEFAULT_PROJECT_ID } from '#work/widgetTypes.ts'

import { createNewProjectJson } from './blankProject.ts'
import { loadProjectJson } from './loadProjectJson.ts'
import { noteOwnFile } from './storedVersion.ts'

type Payload<Type extends keyof ProjectTasks> = { payload: ProjectTasks[Type] }

/**
 * Waits for its turn behind other openings and saves, then opens what was asked for, or a blank
 * project when the payload is empty.
 */
async function createProjectTask({
  payload = {},
}: Partial<Payload<'ASYNC_CREATE_PROJECT'>> = {}): Promise<void> {
  // At once: what one built from now on would be gone.
  dispatchEditorAction(setProjectOpenFinished(false))
  const getSaved = () => savedProjects.get(payload.projectId ?? '')
  // Must be read before the wait: comparing it with the value afterwards is what reveals a save
  // that finished in between.
  const savedBefore = getSaved()
  await inProjectTurn(() => {
    const saved = getSaved()
    // Compares by identity, so any newly stored object counts as a newer save, even with equal
    // content.
    if (saved === savedBefore) return openProject(payload)
    // A save that this had to wait for has made the given file an old one.
    return openProject({ ...payload, json: saved, kzbUrl: undefined })
  })
}

/**
 * Loads the content first and gives the project its id, owner and source afterwards. Much of what
 * follows reads the store, so the order of the steps counts.
 */
async function openProject(request: CreateProjectOptions): Promise<void> {
  const { jsonFrom = 'OTHER', projectId, isAuthor = true } = request
  dispatchEditorAction(setProjectOpenFinished(false))
  const json = request.json ?? createNewProjectJson(getEditorLanguage())
  // Taken before the load, so that the `catch` below can tell whether the old project had already
  // been let go.
  const isProjectGone = projectOpenings.follow()
  try {
    // The callback runs only once the extensions are loaded, right before the new content goes in;
    // until then a failure leaves the old project untouched. It also sets where the JSON came
    // from, which the loader reads next to decide whether cloud references are detached.
    await loadProjectJson(json, () => {
      projectOpenings.note()
      coEditSession.disconnect()
      endUploads()
      // The lists survive only when both the old and the new project are the user's own. The store
      // still holds the old project's answer here, for `setIsAuthor` comes later.
      if (!isAuthor || !selectIsAuthor(editorStore.getState())) forgetCloudSpaceLists()
      dispatchEditorAction(clearProject())
      dispatchEditorAction(setProjectJsonFrom(jsonFrom))
    })
  } catch (error) {
    // If the load failed before the old project was left and that one has screens, it can be used
    // again. Otherwise the editor stays marked as not finished opening.
    const canGoOn = !isProjectGone() && selectProjectScreens(editorStore.getState()).size > 0
    dispatchEditorAction(setProjectOpenFinished(canGoOn))
    throw error
  }

  // Has to precede `startNewWork`, which reports the id from the store, and `setCurrentProjectId`.
  // A project without an id gets a generated one.
  dispatchEditorAction(replaceProjectId(projectId ?? generateId(DEFAULT_PROJECT_ID)))
  if (projectId && request.kzbUrl) {
    noteOwnFile(projectId, request.kzbUrl)
    dispatchEditorAction(updateProjectKzbUrl(request.kzbUrl))
  }
  dispatchEditorAction(setProjectLastSavedTime(request.lastSavedTime))
  dispatchEditorAction(setProjectModified(false))
  dispatchEditorAction(initialOtState())
  // First: the work's owner decides whose data in the cloud are looked through below.
  if (projectId && request.isCollWork) dispatchEditorAction(setCollWorkId(projectId))
  dispatchEditorAction(setIsAuthor(isAuthor))
  // A local file has had its cloud references detached while loading, so there are no initial ones
  // to record.
  if (jsonFrom !== 'LOCAL_FILE') {
    dispatchEditorAction(updateInitialRefDictIds(getUsedCloudDictIds()))
    dispatchEditorAction(updateInitialRefTableIds(getUsedCloudTableIds()))
  }
  if (jsonFrom === 'MY_WORK') {
    dispatchEditorAction(clearDataWatchValue(true))
    dispatchEditorAction(asyncCheckWidgetDataSourcesValid(true))
  }
  // Having a project id is what tells a stored work from a new one; `jsonFrom` plays no part in
  // this.
  const source = projectId ? keepSavedWork(projectId, json) : startNewWork(request)
  dispatchEditorAction(clearConsoleMessage())
  loadCloudData(jsonFrom === 'LOCAL_FILE')
  dispatchEditorAction(setProjectEditPermission(request.editPermission ?? EditPermission.Edit))
  setCurrentProjectId(editorStore.getState().project.id)
  dispatchEditorAction(setProjectSource(source))
  // Each parameter outlives only its own kind of opening: 'HOME_COURSE' keeps `courseId` and drops
  // `templateId`, while 'MY_WORK' drops both.
  removeEditorQueryParams([
    ...(jsonFrom === 'HOME_COURSE' ? [] : ['courseId']),
    ...(jsonFrom === 'HOME_TEMPLATE' ? [] : ['templateId']),
  ])
  // Loading has done this once already, but the watched values may have been cleared since.
  initDataWatch()
  // Only for a stored work: for a new one, `startNewWork` has just removed the cache.
  if (projectId) restoreWatchedEntries(readDataWatchCache())
  if (jsonFrom !== 'HOME_COURSE' && jsonFrom !== 'COURSE') {
    // The lesson was for the project before.
    courseVideoLoader.show()
    // Not awaited, so the closing animation doesn't hold up the opening.
    void courseVideoLoader.close({ closeAnimationPos: { x: 150, y: 30 } })
    dispatchEditorAction(removeFloatIcon('COURSE_ICON_NAME'))
  }
  dispatchEditorAction(setProjectOpenFinished(true))
  // Co-editing starts last, on a project that is completely set up. If it fails, the error is only
  // logged and the work stays open.
  if (projectId && request.isCollWork) coEditSession.init(projectId).catch(console.error)
}

/**
 * Takes the source from the saved JSON, not from the request as `startNewWork` does, so a work
 * keeps the origin it was stored with.
 */
function keepSavedWork(projectId: string, json: unknown): ProjectSource {
  setEditorWorkId(projectId)
  const { sourceTag = ProjectSourceTag.FREEDOM, sourceId = '' } = json as Partial<ProjectJson>
  return { tag: sourceTag, id: sourceId }
}

function startNewWork({
  sourceTag = ProjectSourceTag.FREEDOM,
  sourceId = '',
}: CreateProjectOptions): ProjectSource {
  // What was watched in an earlier project must not turn up in the new one.
  removeDataWatchCache()
  dispatchEditorAction(clearDataWatchValue(true))
  removeEditorQueryParams(['workId', 'inviteCode', 'jsonUrl'])
  trackWorkCreate(sourceTag, sourceId)
  return { tag: sourceTag, id: sourceId }
}

function trackWorkCreate(sourceTag: ProjectSourceTag, sourceId: string): void {
  const { id: workId, title: workName } = editorStore.getState().project
  const result = { isSuccess: true, failReason: '' }
  trackEvent('WorkCreate', {
    sourceTag,
    sourceId,
    workId,
    workType: 'Mintleaf',
    workName,
    ...result,
  })
}

/** Each of these goes on by itself. */
function loadCloudData(isFromFile: boolean): void {
  dispatchEditorAction(asyncInitialCloudDbData())
  dispatchEditorAction(asyncInitialCloudDbWidget())
  // With its references detached, a project from a file has no bound data to fetch, so the general
  // cloud data are requested instead.
  if (isFromFile) {
    dispatchEditorAction(asyncInitialCloudSpaceData())
    return
  }
  fetchBoundDictKeys()
  fetchBoundTableColumns()
  fetchBoundTableData()
}

/** The document of those who edit the same work takes the place of what one sees. */
async function importProjectFromToDocTask({
  payload: { json },
}: Payload<'IMPORT_PROJECT_FROM_TO_DOC'>): Promise<void> {
  // Has to be read before loading, which replaces everything it looks at.
  const before = await readVisibleProject()
  // Without a second argument this counts as another version of the open project, and is dropped
  // if a different one has been opened by its turn.
  await loadProjectJson(json)
  // The saved file can have no more than what one saw before.
  const isChanged = !isDeepEqual(await readVisibleProject(), before)
  // Only ever raises the flag: an equal document leaves earlier unsaved changes marked as they
  // were.
  if (isChanged) dispatchEditorAction(setProjectModified(true))
  dispatchEditorAction(asyncInitialCloudDbWidget())
  dispatchEditorAction(asyncInitialCloudDbData())
  dispatchEditorAction(asyncCheckWidgetDataSourcesValid(true))
}

/**
 * Gives a form of the project fit for comparing. Of each workspace only the visible blocks remain,
 * so a difference in anything else stored beside them doesn't count as a change.
 */
async function readVisibleProject(): Promise<object> {
  const { tamber, ...project } = await serializeProject()
  const blocks = Object.entries(tamber).map(([id, { workspaceJson }]) => [
    id,
    visibleBlocks(workspaceJson),
  ])
  return { ...project, blocks: Object.fromEntries(blocks) }
}

/** Keys of texts. "error" has none: it stands as it is. */
const EXPLANATIONS: Record<string, { title: string; content: string } | undefined> = {
  40500103: { title: 'error', content: 'MyProject.projectHasDeleted' },
  40500101: { title: 'error', content: 'MyProject.projectHasNoRermission' },
  40400906: {
    title: 'OT.editPermissionLostTitle',
    content: 'OT.editPermissionLostDescription',
  },
}

/** In place of a work that can't be opened. */
function openProjectErrorTask({ payload: { code } }: Payload<'ASYNC_GET_PROJECT_ERROR'>): void {
  // Happens for every code, so the editor has a blank project behind the dialog; a code without an
  // explanation shows no dialog.
  dispatchEditorAction({ type: 'ASYNC_CREATE_PROJECT', payload: {} })
  const explanation = EXPLANATIONS[code]
  if (!explanation) return
  const { title, content } = explanation
  // A title without a text, like 'error', is shown literally through the fallback.
  dispatchEditorAction(
    openConfirmDialog({
      title: getEditorMessage(title) || title,
      content: getEditorMessage(content),
      cancelBtnVisible: false,
    }),
  )
}

export const openingHandlers = {
  ASYNC_CREATE_PROJECT: createProjectTask,
  IMPORT_PROJECT_FROM_TO_DOC: importProjectFromToDocTask,
  ASYNC_GET_PROJECT_ERROR: openProjectErrorTask,
  // Unlike the import above, this doesn't compare or mark anything as modified, and an absent
  // document leaves the editor as it is.
  COLL_SET_DOC: ({ payload: { json } }: Payload<'COLL_SET_DOC'>) =>
    json ? loadProjectJson(json) : undefined,
} satisfies Partial<TaskHandlers<ProjectTasks>>
