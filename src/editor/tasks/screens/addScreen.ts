import { addWorkspaceData } from '#editor/blocklang/workspaces/shownScreen.ts'
import type { WorkspaceRecord } from '#editor/blocklang/workspaces/workspaceData.ts'
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import {
  addProjectScreen,
  asyncSetProjectCurrentScreenIndex,
  setProjectCurrentScreenIndex,
  setProjectModified,
} from '#editor/store/actions/creators.ts'
import { createScreenRecord } from '#editor/store/createScreenRecord.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { getEditorMessage } from '#editor/store/getEditorMessage.ts'
import type { ProjectScreen } from '#editor/store/records.ts'
import { selectProjectScreens } from '#editor/store/selectors.ts'
import { getUniqueScreenTitle } from '#editor/store/widgets/widgetTitles.ts'

export function createProjectScreen(index?: number): void {
  const screens = selectProjectScreens(editorStore.getState())
  const title = getUniqueScreenTitle(getEditorMessage('defaultScreenTitle'), screens)
  const screen = createScreenRecord(title)
  const workspace = addWorkspaceData({ screenId: screen.id })
  addScreen(screen, index ?? screens.size, workspace?.toRecord())
}

/** For a screen whose blocks are there already. It becomes the current one. */
export function addScreen(
  screen: ProjectScreen,
  index: number,
  workspace: WorkspaceRecord | undefined,
): void {
  const { currentScreenIndex } = editorStore.getState().project
  dispatchEditorAction(addProjectScreen(screen, index))
  // The current screen moves on. Else the new one would count as current already, and never be shown.
  if (index <= currentScreenIndex) {
    dispatchEditorAction(setProjectCurrentScreenIndex(currentScreenIndex + 1))
  }
  dispatchEditorAction(asyncSetProjectCurrentScreenIndex(index))
  dispatchEditorAction(setProjectModified(true))
  oTHelper.screen?.clientOp.addScreen(screen, index, workspace)
}
