// Brushes and actors stand in a canvas.
import { deepCopy } from '#base/deepValues.ts'
import { generateId } from '#base/ids.ts'
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import { noteProjectChange } from '#editor/project/projectTurns.ts'
import {
  addProjectWidget,
  asyncSelectProjectWidget,
  updateEditArea,
  updatePreviewArea,
} from '#editor/store/actions/creators.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'
import { getEditorMessage } from '#editor/store/getEditorMessage.ts'
import type { ProjectScreen } from '#editor/store/records.ts'
import { getUniqueWidgetTitle } from '#editor/store/widgets/widgetTitles.ts'
import { getComponent } from '#work/componentRegistry.ts'
import { getWidgetById, setWidgetById } from '#work/editorWidgetMap.ts'
import type { Position, WidgetRecord } from '#work/records.ts'
import { ACTOR_ACTION_ID_PREFIX, WidgetType } from '#work/widgetTypes.ts'

import { getCurrentScreen } from '../screens/currentScreen.ts'
import { reportAddedWidget } from './addedWidgets.ts'

type CreateChild = typeof createBrushRecord

/** The canvas is on the current screen. */
export function insertCanvasChild(
  create: CreateChild,
  canvasId: string,
  position: Position = { x: 0, y: 0 },
): void {
  const screen = getCurrentScreen()
  const canvas = getWidgetById(canvasId)
  const child = screen && canvas && create(canvasId, position, screen)
  if (!child) return
  setWidgetById(child.id, child)
  canvas.widgetIds = [...(canvas.widgetIds ?? []), child.id]
  noteProjectChange()
  dispatchEditorAction(updatePreviewArea())
  dispatchEditorAction(updateEditArea())
  dispatchEditorAction(addProjectWidget(screen.id, child.id))
  dispatchEditorAction(asyncSelectProjectWidget(child.id))
  const { widgetIds } = canvas
  oTHelper.widget?.clientOp.addBrushAndActorWidgetOp(screen.id, child, canvasId, [...widgetIds])
  reportAddedWidget(screen.id, child)
}

export const createBrushRecord = (
  canvasId: string,
  position: Position,
  screen: ProjectScreen,
): WidgetRecord | undefined =>
  createCanvasChild(WidgetType.BRUSH_WIDGET, canvasId, position, screen)

export function createActorRecord(
  canvasId: string,
  position: Position,
  screen: ProjectScreen,
): WidgetRecord | undefined {
  const actor = createCanvasChild(WidgetType.ACTOR_WIDGET, canvasId, position, screen)
  if (!actor) return undefined
  const action = {
    id: generateId(ACTOR_ACTION_ID_PREFIX),
    name: getEditorMessage('ActorStyleDialog.defaultActionName'),
    styleList: [],
    interval: 200,
  }
  const { actionList = [] } = actor.attributes as { actionList?: unknown[] }
  return {
    ...actor,
    size: { width: 0, height: 0 },
    attributes: { ...actor.attributes, actionList: [...actionList, action] },
  }
}

function createCanvasChild(
  type: string,
  parentId: string,
  position: Position,
  { widgetIds }: ProjectScreen,
): WidgetRecord | undefined {
  const component = getComponent(type)
  if (!component) return undefined
  const { size = { width: 10, height: 10 }, attributes } = deepCopy(component.widget)
  const title = component.title && getEditorMessage(component.title)
  return {
    id: generateId(type),
    title: title && getUniqueWidgetTitle(type, widgetIds, title),
    type,
    position,
    visible: true,
    size,
    parentId,
    animationRecord: {},
    attributes,
    isGlobalWidget: false,
  }
}
