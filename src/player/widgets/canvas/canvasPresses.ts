// Tells the program what mouse and fingers do on a canvas and on what stands there.
import type { Point } from '#player/core/eventPairs.ts'
import { runtimeLog } from '#player/core/runtimeLog.ts'
import { repeatWhile } from '#player/runtime/pressLoops.ts'
import { getWidgetRecord } from '#player/runtime/widgetAccess.ts'
import type { RumpleStage } from '#stage/components/rumpleStage.ts'
import type { StageEventPayload } from '#stage/stageEvents.ts'
import { WidgetType } from '#work/widgetTypes.ts'

import * as actors from '../actor/actorTouch.ts'
import * as canvases from './canvasOperations.ts'
import { getStageMouse, setStageMouse } from './stages.ts'

type Emit = (id: string, point: Point) => unknown

interface Pressable {
  type: WidgetType
  setPressed: (id: string) => void
  unsetPressed: (id: string) => void
  clearPressed: () => void
  checkIfPressed: (id: string) => boolean
  emitPress: Emit
  emitPressIn: Emit
  emitPressOut: Emit
  emitPressHold: Emit
}

const CANVAS: Pressable = {
  type: WidgetType.CANVAS_WIDGET,
  setPressed: canvases.setPressedCanvasId,
  unsetPressed: canvases.unsetPressedCanvasId,
  clearPressed: canvases.clearPressedCanvasIds,
  checkIfPressed: canvases.checkIfCanvasPressed,
  emitPress: canvases.emitCanvasPress,
  emitPressIn: canvases.emitCanvasPressIn,
  emitPressOut: canvases.emitCanvasPressOut,
  emitPressHold: canvases.emitCanvasPressHoldAndWait,
}

/** Brushes are actors here. */
const ACTOR: Pressable = {
  type: WidgetType.ACTOR_WIDGET,
  setPressed: actors.setPressedActorId,
  unsetPressed: actors.unsetPressedActorId,
  clearPressed: actors.clearPressedActorIds,
  checkIfPressed: actors.checkIfActorPressed,
  emitPress: actors.emitActorPress,
  emitPressIn: actors.emitActorPressIn,
  emitPressOut: actors.emitActorPressOut,
  emitPressHold: actors.emitActorPressHoldAndWait,
}

type Handler = (id: string, position: Point) => void

/** Gives what ends it. All stages share one bus, so each event is asked whose it is. */
export function bindCanvasPressEvents(canvasId: string, stage: RumpleStage): () => void {
  const move: Handler = (_, position) => setStageMouse(stage, position)
  return bind(stage, 'stage', (id) => id === canvasId, {
    ...pressHandlers(CANVAS, stage),
    mousemove: move,
    touchmove: move,
  })
}

export function bindActorPressEvents(canvasId: string, stage: RumpleStage): () => void {
  const isOnCanvas = (id: string) => getWidgetRecord(id)?.parentId === canvasId
  return bind(stage, 'actor', isOnCanvas, pressHandlers(ACTOR, stage))
}

function bind(
  { events }: RumpleStage,
  source: 'stage' | 'actor',
  isOurs: (id: string) => boolean,
  handlers: Record<string, Handler>,
): () => void {
  const listeners = Object.entries(handlers).map(([name, handle]) => {
    const listen = ({ target_id, data }: StageEventPayload<{ position: Point }>) => {
      if (isOurs(target_id) && data) handle(target_id, data.position)
    }
    return [`${source}:${name}`, listen] as const
  })
  for (const [name, listen] of listeners) events.add_listener(name, listen)
  return () => {
    for (const [name, listen] of listeners) events.remove_listener(name, listen)
  }
}

function pressHandlers(pressable: Pressable, stage: RumpleStage): Record<string, Handler> {
  const { type: widgetType, setPressed, unsetPressed, clearPressed, checkIfPressed } = pressable
  const latestPresses = new Map<string, object>()
  const log = (widgetId: string, message: string) =>
    runtimeLog.playerWidgetLog({ widgetId, widgetType, message })

  const pressIn: Handler = (id, position) => {
    setPressed(id)
    // The very function, not one for each press: the page keeps one listener of it.
    document.addEventListener('mouseup', clearPressed, { once: true })
    document.addEventListener('touchcancel', clearPressed, { once: true })
    // Fingers don't hover: without this the program would find the place of the touch before.
    setStageMouse(stage, position)
    pressable.emitPressIn(id, position)
    log(id, 'onWidgetPressIn')
    const hold = () => pressable.emitPressHold(id, getStageMouse(stage) ?? { x: 0, y: 0 })
    // Not until any finger is lifted: one thumb steers while the other one taps.
    const press = {}
    latestPresses.set(id, press)
    repeatWhile(() => checkIfPressed(id) && latestPresses.get(id) === press, hold)
    log(id, 'onWidgetPressHold')
  }
  const pressOut: Handler = (id, position) => {
    unsetPressed(id)
    setStageMouse(stage, position)
    pressable.emitPressOut(id, position)
    log(id, 'onWidgetPressOut')
  }
  const click: Handler = (id, position) => {
    setStageMouse(stage, position)
    unsetPressed(id)
    pressable.emitPress(id, position)
    log(id, 'onWidgetPress')
  }
  return {
    click,
    mousedown: pressIn,
    touchstart: pressIn,
    mouseup: pressOut,
    touchend: pressOut,
    mouseupoutside: unsetPressed,
    touchendoutside: unsetPressed,
  }
}
