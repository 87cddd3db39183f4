/*
 * Adds cloned widgets and their descendants to a screen, then opens that screen and selects the
 * first clone. The clones are expected in the widget map already, because the store gets only
 * their ids and children are looked up there. Co-editors receive the records themselves, one
 * operation for each widget.
 */
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import {
  addProjectWidget,
  asyncSelectProjectWidget,
  asyncSetProjectCurrentScreenIndex,
  asyncUpdateProjectWidgetCommonAttribute,
  setProjectModified,
} from '#editor/store/actions/creators.ts'
import type { ProjectTasks } from '#editor/store/actions/taskActions.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { selectProjectScreens } from '#editor/store/selectors.ts'
import { getWidgetById } from '#work/editorWidgetMap.ts'
import type { WidgetRecord } from '#work/records.ts'
import { CANVAS_CHILD_TYPES } from '#work/widgetTypes.ts'

import { getCurrentScreen } from '../screens/currentScreen.ts'
import { reportUsage } from './addedWidgets.ts'

/** Shows the screen with its new widgets. On the current one they stand beside what they were copied from. */
export function pasteWidgets({
  widgetCloneList,
  screenId = getCurrentScreen()?.id,
}: ProjectTasks['ASYNC_COPY_WIDGET_TO_SCREEN']): void {
  const index = selectProjectScreens(editorStore.getState()).findIndex(({ id }) => id === screenId)
  const [first] = widgetCloneList
  if (!first || !screenId || index < 0) return
  // Settled before the loop, since the screen is switched only at the end.
  const isCurrent = screenId === getCurrentScreen()?.id
  // Starts with all listed ids, so that a child which is in the list itself is pasted in its own
  // turn and not by its parent too. For a canvas listed together with one of its actors, the actor
  // is added once.
  const done = new Set(widgetCloneList.map(({ id }) => id))
  for (const widget of widgetCloneList) {
    if (isCurrent) moveAside(widget)
    paste(widget, screenId)
    // Without these a canvas would lose its actors when the project is saved.
    for (const child of listChildren(widget)) {
      if (!done.has(child.id)) paste(child, screenId)
      done.add(child.id)
    }
  }
  dispatchEditorAction(asyncSetProjectCurrentScreenIndex(index))
  dispatchEditorAction(asyncSelectProjectWidget(first.id))
  dispatchEditorAction(setProjectModified(true))
}

function moveAside(widget: WidgetRecord): void {
  const { id, type, parentId, position } = widget
  // From position 100, 100 a widget with a parent moves to 120, 80 and one without to 110, 110.
  const [x, y] = parentId ? [20, -20] : [10, 10]
  widget.position = { x: position.x + x, y: position.y + y }
  const parent = getWidgetById(parentId ?? '')
  if (!parent || !CANVAS_CHILD_TYPES.includes(type)) return
  // The set keeps the id from standing twice in the canvas's list when it is there already.
  const widgetIds = [...new Set([...(parent.widgetIds ?? []), id])]
  dispatchEditorAction(asyncUpdateProjectWidgetCommonAttribute(parent.id, 'widgetIds', widgetIds))
}

function paste(widget: WidgetRecord, screenId: string): void {
  oTHelper.widget?.clientOp.addWidgetOp(screenId, widget)
  dispatchEditorAction(addProjectWidget(screenId, widget.id))
  // A child isn't reported, so a canvas with five actors counts as one use.
  if (!widget.parentId) reportUsage(widget)
}

/** At any depth. */
const listChildren = ({ widgetIds = [] }: WidgetRecord): WidgetRecord[] =>
  widgetIds.flatMap((id) => {
    // Ids without a record are left out, along with whatever would stand below them.
    const child = getWidgetById(id)
    return child ? [child, ...listChildren(child)] : []
  })
