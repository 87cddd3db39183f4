import { getWidgetRecord } from '#player/runtime/widgetAccess.ts'
import { showActor } from '#player/widgets/actor/showActor.ts'
import { showBrush } from '#player/widgets/brush/showBrush.ts'
import { startCanvasPart } from '#player/widgets/canvas/canvasPart.ts'
import { setStage } from '#player/widgets/stages/stages.ts'
import type { RumpleStage } from '#stage/components/rumpleStage.ts'
import type { PackagedWork, WidgetRecord } from '#work/records.ts'

import { openStage } from '../../stage/openStage.ts'
import { openWork, widgetRecord } from '../openWork.ts'

export const CANVAS_ID = 'CANVAS_WIDGET_1'

/** Something that stands in the middle of the canvas. */
export const onCanvas = (id: string, fields: Partial<WidgetRecord> = {}): WidgetRecord =>
  widgetRecord({
    id,
    parentId: CANVAS_ID,
    position: { x: 0, y: 0 },
    size: { width: 0, height: 0 },
    ...fields,
  })

/** Puts actors and brushes onto a real stage of 400 by 400 units, for program text to work with. */
export function openCanvas(
  children: WidgetRecord[],
  fields?: Partial<PackagedWork>,
): Promise<RumpleStage> {
  openCanvasWork(children, fields)
  return drawCanvas()
}

export function openCanvasWork(children: WidgetRecord[], fields?: Partial<PackagedWork>): void {
  const widgetIds = children.map(({ id }) => id)
  openWork([widgetRecord({ id: CANVAS_ID, widgetIds }), ...children], fields)
}

/** As when its screen opens: the records say by then what the program has made of them. */
export async function drawCanvas(): Promise<RumpleStage> {
  const { widgetIds = [] } = getWidgetRecord(CANVAS_ID)!
  startCanvasPart()
  const stage = await openStage({ id: CANVAS_ID, width: 400, height: 400 })
  for (const id of [CANVAS_ID, ...widgetIds]) setStage(id, stage)
  for (const id of widgetIds) {
    if (getWidgetRecord(id)!.type === 'BRUSH_WIDGET') showBrush(id)
    else await showActor(id)
  }
  return stage
}
