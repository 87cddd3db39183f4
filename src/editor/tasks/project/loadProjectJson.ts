// Puts a saved project, or the document that co-editors share, into the editor.
import { loadedFontRegistry } from '#base/fontCatalogue.ts'
import { loadFontFace } from '#base/loaders.ts'
import { loadProjectExtensionWidgets } from '#editor/blocklang/extensionImport.ts'
import { replaceWorkspaces } from '#editor/blocklang/workspaces/shownScreen.ts'
import { withOwnFiles } from '#editor/coedit/areas/resources.ts'
import { inLoadingTurn, projectLoads, projectOpenings } from '#editor/project/projectTurns.ts'
import { type ReadProject, readProjectJson } from '#editor/project/readProjectJson.ts'
import { collectScreenWidgets, deserializeScreens } from '#editor/project/savedScreens.ts'
import { findUsedFonts } from '#editor/project/usedFonts.ts'
import {
  asyncSetProjectCurrentScreenIndex,
  replaceProject,
  updateCloudDictKeysDetail,
  updateCloudSpaceDictList,
  updateCloudSpaceTableList,
  updateCloudTableColumnList,
  updateCloudTableData,
  updateResourceLibraryArea,
} from '#editor/store/actions/creators.ts'
import { initDataWatch } from '#editor/store/dataWatch/initDataWatch.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import {
  selectProjectId,
  selectProjectJsonFrom,
  selectScreenById,
} from '#editor/store/selectors.ts'
import { detachCloudReferences } from '#editor/store/widgets/cloudReferences.ts'
import { loadImageFileList } from '#editor/store/widgets/imageFiles.ts'
import { replaceIconResources } from '#editor/tasks/resources/icons.ts'
import { replaceSoundResources } from '#editor/tasks/resources/sounds.ts'
import { goOnUploading } from '#editor/tasks/uploads/uploadWorkResources.ts'
import { resetIconPaths } from '#kit/iconPaths.ts'
import { gridDataStore } from '#services/gridStore.ts'
import { loadedWidgetMap, loadEditorWidgetMap } from '#work/editorWidgetMap.ts'
import { clearLocalDocuments } from '#work/localDocuments.ts'
import { migrateWidgets } from '#work/migrateWidgets.ts'
import type { WidgetRecord } from '#work/records.ts'
import { WidgetType } from '#work/widgetTypes.ts'

/**
 * When loading fails before everything is there, the open project stays as it was. For another project
 * `leaveProject` first lets the open one go: without it, the JSON is another version of the open project.
 */
export async function loadProjectJson(json: unknown, leaveProject?: () => void): Promise<void> {
  const project = readProjectJson(json)
  const isProjectGone = projectOpenings.follow()
  projectLoads.note()
  await inLoadingTurn(async () => {
    if (!leaveProject && isProjectGone()) return
    await loadProjectExtensionWidgets(
      project.extensionWidgetList,
      project.unsafeExtensionWidgetList,
    )
    leaveProject?.()
    putIntoEditor(leaveProject ? project : withOwnFiles(project))
  })
  goOnUploading()
}

/** Never waits: nobody sees half a project, or changes it. */
function putIntoEditor(project: ReadProject): void {
  // Again for what has begun since the load did.
  projectLoads.note()
  const { globalWidgets } = project
  const screenWidgets = collectScreenWidgets(project.screens)
  migrateWidgets(screenWidgets, project.version)
  const screens = deserializeScreens(project.screens, project.screenIds).map((screen) => ({
    ...screen,
    // Co-editors share no thumbnails.
    snapshot:
      screen.snapshot || selectScreenById(editorStore.getState(), screen.id)?.snapshot || '',
  }))
  loadedWidgetMap.clear()
  if (selectProjectJsonFrom(editorStore.getState()) === 'LOCAL_FILE') {
    const detached = [globalWidgets, screenWidgets].flatMap(detachCloudReferences)
    for (const widget of detached) loadedWidgetMap.set(widget.id, widget)
  }
  // Before the store changes, so that its followers find everything else in its place.
  const widgets = { ...screenWidgets, ...globalWidgets }
  loadEditorWidgetMap(widgets)
  loadImageFileList(project.imageFileList)
  replaceWorkspaces(project.tamber)
  resetIconPaths()

  dispatchEditorAction(replaceProject({ ...project, screens }))
  replaceSoundResources(project.soundFileList)
  replaceIconResources(project.iconFileList)
  takeCloudData(project)
  forgetPreview(project.globalWidgetIds, widgets)
  initDataWatch()
  loadFonts()
  dispatchEditorAction(asyncSetProjectCurrentScreenIndex(0, false))
  dispatchEditorAction(updateResourceLibraryArea())
}

/** Data that earlier previews have stored would hide the data of the project. */
function forgetPreview(
  globalWidgetIds: readonly string[],
  widgets: Readonly<Record<string, WidgetRecord>>,
): void {
  clearLocalDocuments(selectProjectId(editorStore.getState()), globalWidgetIds)
  for (const { id, type } of Object.values(widgets)) {
    // The store is the site's: published apps keep their tables there, too.
    if (type === WidgetType.TABLE_DATA_WIDGET) gridDataStore.delete(id).catch(console.error)
  }
}

function loadFonts(): void {
  for (const { id, cdnUrl } of findUsedFonts()) {
    if (loadedFontRegistry[id]) continue
    loadedFontRegistry[id] = true
    loadFontFace(id, cdnUrl).catch((error: unknown) => {
      delete loadedFontRegistry[id]
      console.error(error)
    })
  }
}

/** Only a shared document has data of the cloud; for other projects they are fetched. */
function takeCloudData(project: ReadProject): void {
  const { cloudDictKeysList, cloudTableColumnList, cloudTableDataList } = project
  for (const [id, data] of Object.entries(cloudDictKeysList ?? {})) {
    dispatchEditorAction(updateCloudDictKeysDetail(Number(id), data))
  }
  for (const [id, columns] of Object.entries(cloudTableColumnList ?? {})) {
    dispatchEditorAction(updateCloudTableColumnList(Number(id), columns))
  }
  for (const [id, data] of Object.entries(cloudTableDataList ?? {})) {
    dispatchEditorAction(updateCloudTableData(Number(id), data))
  }
  const { cloudDictList, cloudTableList } = project
  // The editor that made the document may never have fetched the lists: an empty one proves nothing.
  if (cloudDictList?.length) dispatchEditorAction(updateCloudSpaceDictList(cloudDictList))
  if (cloudTableList?.length) dispatchEditorAction(updateCloudSpaceTableList(cloudTableList))
}
