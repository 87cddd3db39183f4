// Opens packaged works whose blocks came along, and packs them again.
import { loadProgramRules } from '#editor/blocklang/checks/generatedCode.ts'
import { importExtensionWidgetCode } from '#editor/blocklang/extensionImport.ts'
import type { WorkspacesRecord } from '#editor/blocklang/workspaces/workspaceData.ts'
import { workspaceManager } from '#editor/blocklang/workspaces/workspaceManager.ts'
import { replaceProject, setProjectCurrentScreenIndex } from '#editor/store/actions/creators.ts'
import { createScreenRecord } from '#editor/store/createScreenRecord.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { editorWidgetMap } from '#work/editorWidgetMap.ts'
import type { PackagedWork } from '#work/records.ts'

type SavedBlocks = WorkspacesRecord[string]['workspaceJson']

export async function openWorkInEditor(work: PackagedWork): Promise<void> {
  await loadProgramRules()
  for (const { code } of work.unsafeExtensionWidgetList ?? []) {
    await importExtensionWidgetCode(code, false)
  }
  editorWidgetMap.clear()
  for (const widget of Object.values(work.widgetMap)) editorWidgetMap.set(widget.id, widget)

  const variablesOf = (prefix: string) =>
    Object.entries(work.variableMap ?? {})
      .filter(([id]) => id.startsWith(prefix))
      .map(([id, value]) => ({ id, name: id.replace(prefix, ''), defaultValue: value, value }))
  const project = {
    screens: work.screenList.map((screen) => ({ ...createScreenRecord(''), ...screen })),
    title: '',
    globalVariableList: variablesOf('VARIABLE_'),
    globalArrayList: variablesOf('ARRAY_'),
    globalObjectList: variablesOf('OBJECT_'),
    globalWidgetIds: Object.values(work.widgetMap).flatMap(({ id, isGlobalWidget }) =>
      isGlobalWidget ? id : [],
    ),
  }
  dispatchEditorAction(replaceProject(project))
  dispatchEditorAction(setProjectCurrentScreenIndex(0))
  workspaceManager.clearAll()
  for (const { id } of work.screenList) {
    const workspaceJson = work.blockJsonMap?.[id] as SavedBlocks | undefined
    workspaceManager.addWorkspaceData({
      screenId: id,
      ...(workspaceJson && { workspaceJson }),
      workspaceOffset: { x: 60, y: 20 },
    })
  }
  workspaceManager.selectWorkspaceByScreenId(project.screens[0]!.id)
}

/** The work as it was opened, with the program of its blocks now. */
export function packWithBlocks(work: PackagedWork): PackagedWork {
  workspaceManager.updateCurrentWorkspaceData()
  const screenList = editorStore.getState().project.screens.toArray()
  const blockCode = workspaceManager.generateAllWorkspaceCodes(screenList, true)
  return { ...work, blockCode }
}
