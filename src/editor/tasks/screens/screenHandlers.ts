// What one does to screens, and where one is.
import { List } from 'immutable'

import { toolboxManager } from '#editor/blocklang/toolbox/toolboxManager.ts'
import { getBlockById } from '#editor/blocklang/workspaces/blockQueries.ts'
import { showScreen } from '#editor/blocklang/workspaces/shownScreen.ts'
import { playWarningAnimation } from '#editor/blocklang/workspaces/warningAnimation.ts'
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import { noteProjectChange } from '#editor/project/projectTurns.ts'
import {
  asyncSelectProjectWidget,
  asyncSetProjectCurrentScreenIndex,
  selectProjectWidget,
  setProjectCurrentScreenIndex,
  setProjectModified,
  showCommonToastInfo,
  sortProjectScreen,
  updateProjectScreenCommonAttribute,
} from '#editor/store/actions/creators.ts'
import type { ProjectTasks } from '#editor/store/actions/taskActions.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { getEditorMessage } from '#editor/store/getEditorMessage.ts'
import type { TaskHandlers } from '#editor/store/handlerTask.ts'
import { selectFlyoutVisible, selectProjectScreens } from '#editor/store/selectors.ts'

import { createProjectScreen } from './addScreen.ts'
import { applyScreenTitle } from './applyScreenTitle.ts'
import { copyProjectScreen } from './copyScreen.ts'
import { getCurrentScreen } from './currentScreen.ts'
import { removeProjectScreen } from './removeScreen.ts'

const getScreens = () => selectProjectScreens(editorStore.getState())

export const screenHandlers = {
  ASYNC_SET_PROJECT_CURRENT_SCREEN_INDEX({ payload: { index, shouldSaveCurrentData = true } }) {
    const target = index < 0 ? undefined : getScreens().get(index)
    if (!target || target.id === getCurrentScreen()?.id) return
    toolboxManager.setSelectedItem()
    dispatchEditorAction(setProjectCurrentScreenIndex(index))
    dispatchEditorAction(asyncSelectProjectWidget(undefined))
    showScreen(target.id, shouldSaveCurrentData)
  },
  ASYNC_CREATE_PROJECT_SCREEN: ({ payload: { index } }) => createProjectScreen(index),
  ASYNC_COPY_PROJECT_SCREEN: ({ payload: { screenId } }) => copyProjectScreen(screenId),
  ASYNC_REMOVE_PROJECT_SCREEN: ({ payload: { screenId, isEmitOT } }) =>
    removeProjectScreen(screenId, isEmitOT),

  SORT_SCREEN_BY_SCREEN_IDS({ payload: { screenIds } }) {
    const screens = getScreens()
    const currentId = getCurrentScreen()?.id
    const sorted = List(
      screenIds.flatMap((screenId) => screens.find(({ id }) => id === screenId) ?? []),
    )
    if (sorted.equals(screens)) return
    dispatchEditorAction(sortProjectScreen(sorted))
    noteProjectChange()
    // Not the place in the given list: a co-editor's new screen is named before it comes.
    const index = sorted.findIndex(({ id }) => id === currentId)
    dispatchEditorAction(setProjectCurrentScreenIndex(index))
  },

  ASYNC_UPDATE_PROJECT_SCREEN_COMMON_ATTRIBUTE({ payload }) {
    const { screenId, key, value, isEmitOT = true } = payload
    if (key === 'title' && typeof value === 'string') applyScreenTitle(screenId, value)
    else dispatchEditorAction(updateProjectScreenCommonAttribute(screenId, key, value))
    dispatchEditorAction(setProjectModified(true))
    if (isEmitOT) oTHelper.screen?.clientOp.updateScreenStyle(screenId, key, value)
  },

  ASYNC_SELECT_PROJECT_WIDGET({ payload: { widgetId, isEmitOT = true } }) {
    dispatchEditorAction(selectProjectWidget(widgetId))
    const name = widgetId ?? getCurrentScreen()?.id
    if (selectFlyoutVisible(editorStore.getState()) && name) {
      setTimeout(() => toolboxManager.setSelectedItemByWidgetId(name), TOOLBOX_DELAY_MS)
    }
    if (isEmitOT) oTHelper.customEvent?.emit.focusItem('widget', widgetId)
  },

  ASYNC_LOCATE_BLOCK_POSITION({ payload: { screenId, blockId } }) {
    const index = getScreens().findIndex(({ id }) => id === screenId)
    dispatchEditorAction(asyncSetProjectCurrentScreenIndex(index))
    if (getBlockById(blockId)) {
      return playWarningAnimation(blockId)
    }
    const message = getEditorMessage('theBlockHasBeRemoved')
    const look = { showCloseIcon: false, showPrefixIcon: false }
    dispatchEditorAction(showCommonToastInfo({ type: 'error', message, ...look }))
    return undefined
  },
} satisfies Partial<TaskHandlers<ProjectTasks>>

/** Until then the toolbox has the rows of a new screen. */
const TOOLBOX_DELAY_MS = 10
