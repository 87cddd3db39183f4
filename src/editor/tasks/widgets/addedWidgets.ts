// Tells of new widgets: the user of those that the screen doesn't show, us of all.
import { trackEvent } from '#base/analytics.ts'
import { showStageToast } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { getEditorMessage } from '#editor/store/getEditorMessage.ts'
import { selectOtCollWorkId, selectUserInfo } from '#editor/store/selectors.ts'
import { reportWidgetUsage } from '#editor/tasks/backend/userWidgets.ts'
import { getComponent } from '#work/componentRegistry.ts'
import type { WidgetRecord } from '#work/records.ts'

import { getCurrentScreen } from '../screens/currentScreen.ts'

export function showWidgetAddedToast({ type }: WidgetRecord): void {
  const component = getComponent(type)
  if (!component?.isInvisibleWidget) return
  const widgetTitle = getEditorMessage(component.title)
  const text = getEditorMessage('WidgetList.addSuccessToast', { widgetTitle })
  dispatchEditorAction(showStageToast(text, true))
}

export function reportAddedWidget(screenId: string | undefined, widget: WidgetRecord): void {
  trackAddWidgetToStage(screenId, widget)
  reportUsage(widget)
}

export const reportUsage = ({ type }: WidgetRecord): void =>
  reportWidgetUsage(type, selectUserInfo(editorStore.getState())?.id)

function trackAddWidgetToStage(screenId: string | undefined, { type }: WidgetRecord): void {
  const component = getComponent(type)
  if (!component) return
  trackEvent('AddWidgetToStage', {
    screenId,
    screenName: getCurrentScreen()?.title ?? '',
    isCooperation: Boolean(selectOtCollWorkId(editorStore.getState())),
    widgetName: getEditorMessage(component.previewAreaWidgetTitle),
  })
}
