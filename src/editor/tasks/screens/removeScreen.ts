import { clearFieldReferences } from '#editor/blocklang/references/refreshers.ts'
import { toolboxManager } from '#editor/blocklang/toolbox/toolboxManager.ts'
import { removeWorkspaceByScreenId, showScreen } from '#editor/blocklang/workspaces/shownScreen.ts'
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import {
  deleteDataWatchVariable,
  deleteProjectScreen,
  selectProjectWidget,
  setProjectCurrentScreenIndex,
  setProjectModified,
} from '#editor/store/actions/creators.ts'
import { unwatchScreenVariables } from '#editor/store/dataWatch/screenVariables.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { deleteWidgetById } from '#work/editorWidgetMap.ts'

import { getCurrentScreen } from './currentScreen.ts'

export function removeProjectScreen(screenId: string, isEmitOT = true): void {
  const { screens, currentScreenIndex, selectedWidgetId } = editorStore.getState().project
  const index = screens.findIndex(({ id }) => id === screenId)
  const screen = index < 0 ? undefined : screens.get(index)
  const current = getCurrentScreen()
  if (!screen || !current) return

  clearFieldReferences('SCREEN', screenId)
  removeWorkspaceByScreenId(screenId)
  unwatchScreenVariables(screen)
  const widgetIds = [...screen.widgetIds, ...screen.invisibleWidgetIds]
  for (const id of widgetIds) {
    deleteWidgetById(id)
    dispatchEditorAction(deleteDataWatchVariable(id))
  }
  if (selectedWidgetId && widgetIds.includes(selectedWidgetId)) {
    dispatchEditorAction(selectProjectWidget(undefined))
  }

  const newIndex =
    index < currentScreenIndex
      ? currentScreenIndex - 1
      : Math.min(currentScreenIndex, screens.size - 2)
  dispatchEditorAction(deleteProjectScreen(screenId))
  dispatchEditorAction(setProjectCurrentScreenIndex(newIndex))
  dispatchEditorAction(setProjectModified(true))
  const shown = getCurrentScreen()
  if (shown && shown.id !== current.id) {
    toolboxManager.setSelectedItem()
    showScreen(shown.id, false)
  }
  if (isEmitOT) oTHelper.screen?.clientOp.removeScreen(index, screenId)
}
