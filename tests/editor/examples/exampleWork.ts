// A work with a widget of each type, to write programs for.
import { replaceProject, setProjectCurrentScreenIndex } from '#editor/store/actions/creators.ts'
import { createScreenRecord } from '#editor/store/createScreenRecord.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import type { VariableRecord } from '#editor/store/records.ts'
import { workspaceManager } from '#editor/blocklang/workspaces/workspaceManager.ts'
import { getAllComponents } from '#work/componentRegistry.ts'
import { editorWidgetMap } from '#work/editorWidgetMap.ts'
import type { PackagedWork } from '#work/records.ts'
import { getWidgetTypeTitle } from '#work/widgetTypeMessages.ts'

const variable = (id: string, name: string, value: unknown): VariableRecord => ({
  id,
  name,
  defaultValue: value,
  value,
})

export function openExampleWork(): void {
  const home = createScreenRecord('首页')
  const globalWidgetIds: string[] = []
  let y = 20
  for (const { type, isInvisibleWidget, widget } of getAllComponents()) {
    const id = `${type}_1`
    const { size, isGlobalWidget, attributes } = widget
    editorWidgetMap.set(id, {
      id,
      type,
      title: getWidgetTypeTitle(type),
      position: { x: 20, y },
      size,
      visible: true,
      opacity: 100,
      isGlobalWidget,
      animationRecord: {},
      attributes,
    })
    if (isGlobalWidget) globalWidgetIds.push(id)
    else (isInvisibleWidget ? home.invisibleWidgetIds : home.widgetIds).push(id)
    if (!isInvisibleWidget) y += size.height + 12
  }
  home.primitiveVariables = [variable('VARIABLE_1', '次数', 0)]
  home.arrayVariables = [variable('ARRAY_1', '水果', ['苹果', '香蕉', '西瓜'])]
  home.objectVariables = [variable('OBJECT_1', '价格', { 苹果: 3 })]
  const screens = [home, createScreenRecord('第二屏')]
  const project = {
    screens,
    title: '练习',
    globalVariableList: [variable('VARIABLE_2', '最高分', 0)],
    globalArrayList: [],
    globalObjectList: [],
    globalWidgetIds,
  }
  dispatchEditorAction(replaceProject(project))
  dispatchEditorAction(setProjectCurrentScreenIndex(0))
  for (const { id } of screens) workspaceManager.addWorkspaceData({ screenId: id })
}

/** What the player gets. */
export function packExampleWork(): PackagedWork {
  workspaceManager.updateCurrentWorkspaceData()
  const { screens, globalVariableList, currentScreenIndex } = editorStore.getState().project
  const screenList = screens.toArray()
  const variables = screenList.flatMap(
    ({ primitiveVariables, arrayVariables, objectVariables }) => [
      ...primitiveVariables,
      ...arrayVariables,
      ...objectVariables,
    ],
  )
  return {
    id: '1',
    version: 3,
    screenList,
    initialScreenId: screens.get(currentScreenIndex)?.id,
    widgetMap: Object.fromEntries(editorWidgetMap),
    variableMap: Object.fromEntries(
      [...variables, ...globalVariableList].map(({ id, value }) => [id, value]),
    ),
    blockCode: workspaceManager.generateAllWorkspaceCodes(screenList, true),
  }
}
