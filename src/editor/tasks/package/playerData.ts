// Writes the open project as the packaged work that the player runs.
import { copyAsJson } from '#base/deepValues.ts'
import { CodeCheckError } from '#editor/blocklang/checks/codeCheckError.ts'
import { loadProgramRules } from '#editor/blocklang/checks/generatedCode.ts'
import { generateAllWorkspaceCodes } from '#editor/blocklang/workspaces/compile.ts'
import {
  getWorkspaceDataByScreenId,
  updateCurrentWorkspaceData,
} from '#editor/blocklang/workspaces/shownScreen.ts'
import { hasCloudBlock } from '#editor/blocklang/workspaces/storedBlocks.ts'
import { isSavedProjectId } from '#editor/project/isSavedProjectId.ts'
import { inLoadingTurn, projectOpenings } from '#editor/project/projectTurns.ts'
import { pickWidgets } from '#editor/project/savedScreens.ts'
import { findUsedFonts } from '#editor/project/usedFonts.ts'
import { appendMessageToConsole, showCommonToastInfo } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { getEditorMessage } from '#editor/store/getEditorMessage.ts'
import type { ProjectScreen } from '#editor/store/records.ts'
import { selectCurrentScreen, selectProjectId } from '#editor/store/selectors.ts'
import { hasCloudBoundListViewer } from '#editor/store/widgets/cloudReferences.ts'
import { getImageFileMap } from '#editor/store/widgets/imageFiles.ts'
import { saveForTask, updateProjectApiToken } from '#editor/tasks/project/saveProject.ts'
import type { PackagedWork, ScreenRecord } from '#work/records.ts'
import { getExtensionWidgetList, getUnsafeExtensionWidgetList } from '#work/widgetTypeRegistry.ts'

import { loadMinifier, minifyProgram } from './minifyProgram.ts'
import { tellCodeFault } from './tellCodeFault.ts'

/** Large parts, which nobody should wait for when a program runs for the first time. */
export async function prepareToPlay(): Promise<void> {
  await Promise.allSettled([loadProgramRules(), loadMinifier()])
}

/**
 * Goes before `generatePlayerData`, and before anything else of the project is read: that must all come from the
 * same moment. False when its author has been told that nothing checks his program.
 */
export async function waitForProgramRules(): Promise<boolean> {
  if (await loadProgramRules()) return true
  const message = getEditorMessage('Play.unchecked')
  dispatchEditorAction(appendMessageToConsole({ type: 'warning', message }))
  return false
}

/** A program that others get is checked first. */
export async function requireProgramRules(): Promise<void> {
  if (!(await waitForProgramRules())) throw new Error('the program could not be checked')
}

/**
 * Nothing when no project is open, or another one by now. A block that stops the program fails it, and is told
 * in the editor's console; with `checkBlocks` that may also be a disabled one. A work that uses the cloud is
 * saved first, for its data there go by its id.
 */
export async function generatePlayerData(
  playCurrentScreen: boolean,
  checkBlocks = false,
  isProjectGone = projectOpenings.follow(),
): Promise<PackagedWork | undefined> {
  if (!selectCurrentScreen(editorStore.getState()) || isProjectGone()) return undefined
  const isInCloud = usesCloud()
  if (isInCloud) await reachCloud()
  const work = await inLoadingTurn(async () => {
    const screen = selectCurrentScreen(editorStore.getState())
    if (!screen || isProjectGone()) return undefined
    try {
      return buildPlayerData(playCurrentScreen ? screen.id : undefined, checkBlocks)
    } catch (error) {
      if (error instanceof CodeCheckError) tellCodeFault(error)
      throw error
    }
  })
  if (!work) return undefined
  // Signed out, it has none that the service knows.
  if (isInCloud && !isSavedProjectId(work.id ?? '')) delete work.id
  return { ...work, blockCode: await minifyProgram(work.blockCode) }
}

const CLOUD_BLOCKS = ['cloudRoom', 'cloudStorage', 'cloudDB', 'cloudDict', 'cloudTable']

function usesCloud(): boolean {
  updateCurrentWorkspaceData()
  return CLOUD_BLOCKS.some(hasCloudBlock) || hasCloudBoundListViewer()
}

async function reachCloud(): Promise<void> {
  const isSaved = () => isSavedProjectId(selectProjectId(editorStore.getState()))
  if (!isSaved()) {
    const message = getEditorMessage('project.saving')
    dispatchEditorAction(showCommonToastInfo({ message, duration: 4000, showPrefixIcon: false }))
    await saveForTask(false)
  }
  if (isSaved() && !editorStore.getState().project.apiToken) await updateProjectApiToken()
}

/** Holds what is there at this moment: widgets change in place while the program is being minified. */
function buildPlayerData(initialScreenId: string | undefined, checkBlocks: boolean): PackagedWork {
  updateCurrentWorkspaceData()
  const { project, resource } = editorStore.getState()
  const screens = project.screens.toArray()
  const screenList = screens.map(pickLayout)
  const widgetIds = screens.flatMap((screen) => [...screen.widgetIds, ...screen.invisibleWidgetIds])
  const variables = [
    ...project.globalVariableList,
    ...project.globalArrayList,
    ...project.globalObjectList,
    ...screens.flatMap((screen) => [
      ...screen.primitiveVariables,
      ...screen.arrayVariables,
      ...screen.objectVariables,
    ]),
  ]
  return {
    id: project.id,
    version: project.version,
    screenList,
    widgetMap: copyAsJson(pickWidgets([...project.globalWidgetIds, ...widgetIds])),
    variableMap: Object.fromEntries(variables.map(({ id, defaultValue }) => [id, defaultValue])),
    gridMap: {},
    blockJsonMap: Object.fromEntries(
      screens.flatMap(({ id }) => {
        const workspace = getWorkspaceDataByScreenId(id)
        return workspace ? [[id, workspace.getWorkspaceJson()]] : []
      }),
    ),
    initialScreenId: initialScreenId ?? screens[0]!.id,
    apiToken: project.apiToken,
    extensionWidgetList: getExtensionWidgetList(),
    unsafeExtensionWidgetList: getUnsafeExtensionWidgetList(),
    imageFileMap: getImageFileMap(),
    soundFileMap: byId(resource.soundFileList),
    iconFileMap: byId(resource.iconFileList),
    fontFileMap: byId(findUsedFonts()),
    blockCode: generateAllWorkspaceCodes(screenList, checkBlocks),
  }
}

const pickLayout = (screen: ProjectScreen): ScreenRecord => ({
  id: screen.id,
  title: screen.title,
  type: screen.type,
  position: screen.position,
  size: screen.size,
  widgetIds: screen.widgetIds,
  invisibleWidgetIds: screen.invisibleWidgetIds,
  backgroundColor: screen.backgroundColor,
  backgroundImage: screen.backgroundImage,
  backgroundImageResizeMode: screen.backgroundImageResizeMode,
})

const byId = <File extends { id: string }>(files: Iterable<File>): Record<string, File> =>
  Object.fromEntries(Array.from(files, (file) => [file.id, file]))
