// Shapes that a brush draws. Points and lengths are in stage units with y up, angles in degrees.
import { checkNumber } from '#player/runtime/argumentChecks.ts'
import {
  getWidgetAttributes,
  getWidgetRecord,
  updateWidgetAttributes,
  updateWidgetPosition,
} from '#player/runtime/widgetAccess.ts'
import type { Actor } from '#stage/actor/actor.ts'
import type { Brush } from '#stage/actor/brush.ts'
import { deg_to_rad } from '#stage/geometry.ts'

import { getActorPositionX, getActorPositionY } from '../actor/actorMotion.ts'
import { findActor, getActor } from '../stages/stages.ts'
import type { BrushAttributes } from './brushModel.ts'

/** Takes away what all brushes of the canvas drew. */
export function clearCanvasBrush(canvasId: string): void {
  // The brushes share one layer: any of them can empty it, also while another screen shows.
  const [actor] = getWidgetRecord(canvasId)?.widgetIds?.flatMap((id) => findActor(id) ?? []) ?? []
  actor?.get_brush().clear()
}

export function brushDrawPoint(id: string, x: unknown, y: unknown): void {
  if (!checkNumber(id, x, 'x') || !checkNumber(id, y, 'y')) return
  draw(id, (actor, pen) => startAt(x, y, actor, pen))
}

export function brushDrawLine(
  id: string,
  x1: unknown,
  y1: unknown,
  x2: unknown,
  y2: unknown,
): void {
  if (!checkNumber(id, x1, 'x1') || !checkNumber(id, y1, 'y1')) return
  if (!checkNumber(id, x2, 'x2') || !checkNumber(id, y2, 'y2')) return
  noteDrawing(id)
  draw(id, (actor, pen) => {
    startAt(x1, y1, actor, pen)
    actor.set_position(x2, y2)
  })
}

export const brushDrawCircle = awaitable(drawCircle)

export const brushDrawCircleCurrentPosition = awaitable((id, radius: unknown) => {
  if (!checkNumber(id, radius, '半径')) return
  drawCircle(id, radius, getActorPositionX(id), getActorPositionY(id))
})

/** Clockwise for a negative angle. It starts at the direction given, by default below the centre. */
export const brushDrawArc = awaitable(drawArc)

export const brushDrawArcCurrentPosition = awaitable((id, radius: unknown, angle: unknown) => {
  if (!checkNumber(id, radius, '半径') || !checkFinite(id, angle, '角度')) return
  drawArc(id, radius, angle, getActorPositionX(id), getActorPositionY(id))
})

export const brushDrawPolygon = awaitable(drawPolygon)

export const brushDrawPolygonCurrentPosition = awaitable((id, sides: unknown, length: unknown) => {
  if (!checkFinite(id, sides, '多边形') || !checkNumber(id, length, '边长')) return
  drawPolygon(id, sides, length, getActorPositionX(id), getActorPositionY(id))
})

/**
 * Programs wait for these, or start the next shape right away: so each is drawn in one go, before
 * it returns.
 */
function awaitable<Values extends unknown[]>(drawShape: (id: string, ...values: Values) => void) {
  return (id: string, ...values: Values): Promise<void> => {
    drawShape(id, ...values)
    return Promise.resolve()
  }
}

function drawCircle(id: string, radius: unknown, x: unknown, y: unknown): void {
  if (!checkNumber(id, radius, '半径')) return
  if (!checkNumber(id, x, '圆心x') || !checkNumber(id, y, '圆心y')) return
  noteDrawing(id)
  drawRound(id, { radius, x, y, start: -90, steps: stepsOfTurn(radius), direction: 1 })
}

function drawArc(
  id: string,
  radius: unknown,
  angle: unknown,
  x: unknown,
  y: unknown,
  start: unknown = -90,
): void {
  if (!checkNumber(id, radius, '半径') || !checkFinite(id, angle, '角度')) return
  if (!checkNumber(id, x, '圆心x') || !checkNumber(id, y, '圆心y')) return
  if (!checkNumber(id, start, '起始位置')) return
  noteDrawing(id)
  const steps = Math.abs(Math.ceil((stepsOfTurn(radius) * angle) / 360)) + 1
  drawRound(id, { radius, x, y, start, steps, direction: angle < 0 ? -1 : 1 })
}

function drawPolygon(id: string, sides: unknown, length: unknown, x: unknown, y: unknown): void {
  if (!checkFinite(id, sides, '多边形') || !checkNumber(id, length, '边长')) return
  if (!checkNumber(id, x, '起点x') || !checkNumber(id, y, '起点y')) return
  noteDrawing(id)
  draw(id, (actor, pen) => {
    const heading = actor.get_rotation()
    startAt(x, y, actor, pen)
    for (let side = 0; side < sides; side++) {
      actor.set_rotation(deg_to_rad((side * 360) / sides))
      actor.move_forward(Math.max(length, 0))
    }
    actor.set_rotation(heading)
  })
}

interface Round {
  radius: number
  x: number
  y: number
  start: number
  steps: number
  /** 1 is counter-clockwise. */
  direction: 1 | -1
}

const stepsOfTurn = (radius: number) => (radius > 20 ? 360 : 120)

/** In short straight steps. The brush ends in the middle. */
function drawRound(id: string, { radius, x, y, start, steps, direction }: Round): void {
  draw(id, (actor, pen) => {
    const heading = actor.get_rotation()
    const reach = Math.max(radius, 0)
    const turn = (2 * Math.PI) / stepsOfTurn(radius)
    const startAngle = deg_to_rad(start)
    startAt(x + reach * Math.cos(startAngle), y + reach * Math.sin(startAngle), actor, pen)
    for (let step = 0; step < steps; step++) {
      actor.set_rotation(startAngle + Math.PI / 2 + direction * step * turn)
      actor.move_forward(direction * reach * turn)
    }
    actor.set_rotation(heading)
    pen.set_pen_up()
    actor.set_position(x, y)
  })
}

function startAt(x: number, y: number, actor: Actor, pen: Brush): void {
  pen.set_pen_up()
  actor.set_position(x, y)
  pen.set_pen_down()
}

/** Leaves the pen as the program has put it, and the record where the brush is. */
function draw(id: string, drawShape: (actor: Actor, pen: Brush) => void): void {
  const actor = getActor(id)
  if (!actor) return
  const pen = actor.get_brush()
  drawShape(actor, pen)
  updateWidgetPosition(id, actor.get_position())
  const { isPenDown }: BrushAttributes = getWidgetAttributes(id) ?? {}
  if (isPenDown) pen.set_pen_down()
  else pen.set_pen_up()
}

const noteDrawing = (id: string) =>
  updateWidgetAttributes<BrushAttributes>(id, { updateAt: Date.now() })

/** Refuses what is without end, such as 1 divided by 0: drawing it would stop the app for good. */
const checkFinite = (id: string, value: unknown, name: string): value is number =>
  checkNumber(id, value === Infinity || value === -Infinity ? undefined : value, name)
