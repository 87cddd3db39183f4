import { emits, emitsPoint, emitsPointAndWaits, registersFor } from '#player/core/eventPairs.ts'
import { checkImage } from '#player/runtime/argumentChecks.ts'
import { attributeGetter } from '#player/runtime/attributeOperations.ts'
import { AsyncScheduler } from '#player/runtime/scheduler.ts'
import { updateWidgetAttributes } from '#player/runtime/widgetAccess.ts'

import { getStage, whileUsing } from '../stages/stages.ts'
import type { CanvasAttributes } from './canvasModel.ts'

export const argsOnCanvasPress = registersFor('PRESS')
export const emitCanvasPress = emitsPoint('PRESS')
export const argsOnCanvasPressIn = registersFor('PRESS_IN')
export const emitCanvasPressIn = emitsPoint('PRESS_IN')
export const argsOnCanvasPressOut = registersFor('PRESS_OUT')
export const emitCanvasPressOut = emitsPoint('PRESS_OUT')
export const argsOnCanvasPressHold = registersFor('PRESS_HOLD')
export const emitCanvasPressHoldAndWait = emitsPointAndWaits('PRESS_HOLD')
export const onCanvasSwipe = registersFor('SWIPE')
export const emitCanvasSwipe = emits<[value: unknown]>('SWIPE', 1)

const pressedCanvasIds = new Set<string>()

export const setPressedCanvasId = (id: string): void => void pressedCanvasIds.add(id)
export const unsetPressedCanvasId = (id: string): void => void pressedCanvasIds.delete(id)
export const clearPressedCanvasIds = (): void => pressedCanvasIds.clear()
export const checkIfCanvasPressed = (id: string): boolean => pressedCanvasIds.has(id)

/** As stored: an image's id, an address, or the empty text. */
export const getCanvasBackgroundImageName = attributeGetter<CanvasAttributes>('backgroundImage')

export function setCanvasBackgroundImageId(id: string, image: unknown): void {
  if (!getStage(id)) return console.error('Stage is null')
  if (checkImage(id, image))
    updateWidgetAttributes<CanvasAttributes>(id, { backgroundImage: image })
}

/** The drawing as a PNG of the size that the canvas has on the page. */
export async function canvasToDataUrl(id: string): Promise<string | undefined> {
  const stage = getStage(id)
  // The wait lets the views bring the latest changes onto the stage.
  return (
    stage &&
    whileUsing(
      stage,
      AsyncScheduler.sleep(20).then(() => stage.get_screenshot()),
    )
  )
}
