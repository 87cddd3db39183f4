import { getParentWidgetRecord, getWidgetRecord } from '#player/runtime/widgetAccess.ts'
import type { Stage } from '#stage/stage.ts'
import type { WidgetRecord } from '#work/records.ts'
import { MAX_OPACITY } from '#work/widgetTypes.ts'

import { followRecord, poseUpdates } from '../stages/followRecord.ts'
import { ratioOf } from '../stages/stageModel.ts'
import { getStage } from '../stages/stages.ts'
import { type BrushAttributes, BrushCursorShape, hasCursor } from './brushModel.ts'
import { loadBrush, setBrushPenColor, setBrushPenSize, updateBrushStyle } from './brushOnStage.ts'
import { leavePressesToActors } from './brushPresses.ts'

/** Puts the brush onto the stage of its canvas, with its pen as the record has it. */
export function showBrush(id: string): void {
  const stage = getStage(id)
  if (!stage) return console.error('Brush widget get stage error')
  const widget = getWidgetRecord(id)
  const actor = widget && loadBrush(stage, id, widget.position, { isLocked: true })
  if (!actor) return
  const { color, penSize, isPenDown }: BrushAttributes = widget.attributes
  // From now on programs set both on the pen itself.
  if (color) setBrushPenColor(stage, id, color)
  if (penSize) setBrushPenSize(stage, id, penSize)
  leavePressesToActors(actor)
  followRecord(actor, [
    ...poseUpdates,
    {
      field: 'opacity',
      reads: alphaOf,
      apply: (brush) => actor.set_alpha(alphaOf(brush)),
    },
    { reads: lookOfCursor, apply: (brush) => void showCursor(stage, brush) },
  ])
  if (isPenDown) actor.get_brush().set_pen_down()
}

/** Of the cursor. Where there is none, even the faintest square shows when a dozen brushes lie on each other. */
const alphaOf = ({ attributes, opacity = MAX_OPACITY }: WidgetRecord): number =>
  hasCursor(attributes) ? opacity / MAX_OPACITY : 0

/** Most brushes have no cursor: a rainbow of colours costs them nothing. */
function lookOfCursor({ attributes }: WidgetRecord): string {
  const { cursorShape, penSize, color }: BrushAttributes = attributes
  return `${cursorShape} ${penSize} ${hasCursor(attributes) ? color : ''}`
}

async function showCursor(stage: Stage, { id, attributes }: WidgetRecord): Promise<void> {
  const { cursorShape, penSize, color }: BrushAttributes = attributes
  await updateBrushStyle(stage, id, {
    shape: cursorShape ?? BrushCursorShape.NONE,
    size: penSize ?? 1,
    colour: color ?? '#000000',
    ratio: ratioOf(getParentWidgetRecord(id)?.attributes ?? {}),
    hideRing: true,
  })
}
