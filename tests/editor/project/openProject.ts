import { workspaceManager } from '#editor/blocklang/workspaces/workspaceManager.ts'
import { readProjectJson } from '#editor/project/readProjectJson.ts'
import { collectScreenWidgets, deserializeScreens } from '#editor/project/savedScreens.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'
import { loadImageFileList } from '#editor/store/widgets/imageFiles.ts'
import { loadEditorWidgetMap } from '#work/editorWidgetMap.ts'

/** Puts all that a saved project holds into the editor, without the tasks around it. */
export function openProject(json: unknown): void {
  const project = readProjectJson(json)
  const { screens, screenIds, soundFileList, iconFileList, sourceTag, sourceId } = project
  dispatchEditorAction({
    type: 'REPLACE_PROJECT',
    payload: { project: { ...project, screens: deserializeScreens(screens, screenIds) } },
  })
  dispatchEditorAction({ type: 'SET_PROJECT_SOURCE', payload: { tag: sourceTag, id: sourceId } })
  dispatchEditorAction({ type: 'REPLACE_SOUND_RESOURCE', payload: { soundFileList } })
  dispatchEditorAction({ type: 'REPLACE_ICON_RESOURCE', payload: { iconFileList } })
  loadEditorWidgetMap({ ...collectScreenWidgets(screens), ...project.globalWidgets })
  loadImageFileList(project.imageFileList)
  workspaceManager.replaceWorkspaces(project.tamber)
}
