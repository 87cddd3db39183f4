// Where actors and brushes stand, and which way they face. Points are in stage units with y up,
// angles in degrees, counter-clockwise from the right.
import { roundUp } from '#base/numbers.ts'
import type { Point } from '#player/core/eventPairs.ts'
import { checkNumber, checkRange } from '#player/runtime/argumentChecks.ts'
import {
  getParentWidgetRecord,
  getWidgetAttributes,
  getWidgetPosition,
  updateWidgetAttributes,
  updateWidgetPosition,
} from '#player/runtime/widgetAccess.ts'
import { deg_to_rad, rad_to_deg, vector_angle } from '#stage/geometry.ts'

import { findActor, getActor, getStage, getStageMouse } from '../stages/stages.ts'
import type { ActorAttributes } from './actorModel.ts'
import { tweenActor } from './actorTween.ts'

/**
 * Called while the module loads, ahead of its definition: turns has to stay a function
 * declaration, because a const would not be initialised yet. The same holds for changesCoordinate
 * and changesCoordinateInTime.
 */
export const actorRotate = turns('旋转角度', 1)
export const actorRotateBackward = turns('旋转', -1)

/**
 * Programs give degrees, but the record and the stage actor hold radians: 180 is stored as π.
 */
export function actorSetRotation(id: string, degrees: unknown): void {
  if (checkNumber(id, degrees, '角度')) face(id, deg_to_rad(degrees))
}

/** The target is "__random", "__mouse" or another widget's id. */
export function actorFaceTo(id: string, target: string): void {
  // In radians, from -π up to but not including π.
  if (target === '__random') return face(id, (Math.random() * 2 - 1) * Math.PI)
  const from = getWidgetPosition(id)
  const to = pointOf(id, target)
  // Between two equal points there is no direction, so the actor keeps the one it has.
  if (!from || !to || (from.x === to.x && from.y === to.y)) return
  face(id, vector_angle(to.x - from.x, to.y - from.y))
}

/** On the stage alone: the record keeps place and direction until another operation changes them. */
export function actorRotateAround(id: string, otherId: string, degrees: unknown): void {
  const actor = getActor(id)
  if (actor && checkNumber(id, degrees, '旋转角度')) {
    actor.rotate_around_actor(otherId, deg_to_rad(degrees))
  }
}

/**
 * Without a stage actor nothing happens, not even in the record, whereas place writes the record
 * either way.
 */
export function actorMoveForward(id: string, distance: unknown): void {
  if (!checkNumber(id, distance, '移动')) return
  const actor = getActor(id)
  if (!actor) return
  actor.move_forward(distance)
  // The actor works out its new place from its own direction, so the record can only be read back
  // from it after the move.
  updateWidgetPosition(id, actor.get_position())
}

export function actorMoveBackward(id: string, distance: unknown): void {
  // Checked before the minus sign, which would turn the text "5" into the number -5 and hide the
  // wrong type from the check in actorMoveForward.
  if (checkNumber(id, distance, '移动')) actorMoveForward(id, -distance)
}

export function actorMoveToPosition(id: string, x: unknown, y: unknown): void {
  if (checkNumber(id, x, 'x坐标') && checkNumber(id, y, 'y坐标')) place(id, { x, y })
}

export function actorSetPositionX(id: string, x: unknown): void {
  if (checkNumber(id, x, 'x坐标')) place(id, { x })
}

export function actorSetPositionY(id: string, y: unknown): void {
  if (checkNumber(id, y, 'y坐标')) place(id, { y })
}

export const changeActorPositionX = changesCoordinate('x', 'X坐标')
export const changeActorPositionY = changesCoordinate('y', 'Y坐标')

/** The target is "__random", "__mouse" or another widget's id. */
export function actorMoveTo(id: string, target: string): void {
  const point = target === '__random' ? randomPoint(id) : pointOf(id, target)
  // Without a point, as when a random one finds no stage, the actor stays where it is.
  if (point) place(id, { x: point.x, y: point.y })
}

export const changeActorPositionXInTime = changesCoordinateInTime('x', 'X坐标')
export const changeActorPositionYInTime = changesCoordinateInTime('y', 'Y坐标')

export async function moveToPositionInTime(
  id: string,
  seconds: unknown,
  x: unknown,
  y: unknown,
): Promise<void> {
  if (!checkNumber(id, seconds, '时间')) return
  if (!checkNumber(id, x, 'X坐标') || !checkNumber(id, y, 'Y坐标')) return
  if (!getStage(id)) return
  checkRange(id, seconds, { min: 0 })
  // Zero or negative seconds make no tween: the actor jumps to the point and there is nothing to
  // wait for.
  if (seconds <= 0) actorMoveToPosition(id, x, y)
  else await moveInTime(id, { x, y }, seconds)
}

/**
 * A widget without a position reads as 0, so a 0 does not prove that it has one.
 */
export const getActorPositionX = (id: string): number => roundUp(getWidgetPosition(id)?.x ?? 0)
export const getActorPositionY = (id: string): number => roundUp(getWidgetPosition(id)?.y ?? 0)

/**
 * Reads the record, so a turn made by actorRotateAround does not show here. A missing rotation
 * counts as 0, while missing attributes give undefined.
 */
export function getActorRotation(id: string): number | undefined {
  const attributes: ActorAttributes | undefined = getWidgetAttributes(id)
  return attributes && roundUp(rad_to_deg(attributes.rotation ?? 0))
}

function turns(name: string, direction: 1 | -1) {
  return (id: string, degrees: unknown): void => {
    if (!checkNumber(id, degrees, name)) return
    const { rotation = 0 }: ActorAttributes = getWidgetAttributes(id) ?? {}
    // Counts from the rotation in the record, not from the one on the stage: π/2 turned back by 30
    // degrees gives π/3.
    face(id, rotation + direction * deg_to_rad(degrees))
  }
}

/** Whole turns count: 580 degrees stay 580. */
function face(id: string, rotation: number): void {
  // The record may say so already, while the actor has turned on the stage alone.
  findActor(id)?.set_rotation(rotation)
  // Written even when no actor was found, so that one shown later starts with this rotation.
  updateWidgetAttributes<ActorAttributes>(id, { rotation })
}

function changesCoordinate(axis: 'x' | 'y', name: string) {
  return (id: string, value: unknown, sign: number): void => {
    const position = getWidgetPosition(id)
    if (!checkNumber(id, value, name) || !position) return
    // The computed key leaves the other axis out of the target, so place moves along one axis
    // only: x 10 with value 4 and sign -1 goes to 6.
    place(id, { [axis]: position[axis] + sign * value })
  }
}

function changesCoordinateInTime(axis: 'x' | 'y', name: string) {
  const change = changesCoordinate(axis, name)
  return async (id: string, value: unknown, sign: number, seconds: unknown): Promise<void> => {
    if (!checkNumber(id, seconds, '时间') || !checkNumber(id, value, name)) return
    const position = getWidgetPosition(id)
    if (!getStage(id) || !position) return
    checkRange(id, seconds, { min: 0 })
    // The target is fixed at the start, from the record's place: 10 with value 5 and sign 1 aims
    // at 15, whatever the record says later.
    if (seconds <= 0) change(id, value, sign)
    else await moveInTime(id, { [axis]: position[axis] + value * sign }, seconds)
  }
}

/** The record keeps the old place until the actor has arrived. */
async function moveInTime(id: string, target: Partial<Point>, seconds: number): Promise<void> {
  const stage = getStage(id)
  if (!stage) return
  await tweenActor(stage, id, {
    position_x: target.x,
    position_y: target.y,
    duration: seconds,
    // Writes the target itself, not a place read back from the actor.
    on_complete: () => updateWidgetPosition(id, target),
  })
}

/**
 * An axis that is undefined stays as it is. The tests compare with undefined because 0 is a real
 * coordinate. Without an actor only the record changes.
 */
function place(id: string, target: Partial<Point>): void {
  const { x, y } = target
  const actor = findActor(id)
  // Before the record changes: its whole numbers would take the actor, and its pen, another way.
  if (x !== undefined && y !== undefined) actor?.set_position(x, y)
  else if (x !== undefined) actor?.set_position_x(x)
  else if (y !== undefined) actor?.set_position_y(y)
  updateWidgetPosition(id, target)
}

/**
 * Another widget's point comes from its record, so one that is moving in time still counts as
 * standing where it started.
 */
const pointOf = (id: string, target: string): Point | undefined =>
  target === '__mouse' ? getStageMouse(getStage(id)) : getWidgetPosition(target)

function randomPoint(id: string): Point | undefined {
  // The parent is looked up only when there is a stage; without one the result is undefined and
  // actorMoveTo does nothing.
  const canvas = getStage(id) && getParentWidgetRecord(id)
  if (!canvas) return undefined
  return { x: randomUpTo(canvas.size.width), y: randomUpTo(canvas.size.height) }
}

/** A whole number from -limit to limit. */
function randomUpTo(limit: number): number {
  const reach = Math.floor(limit)
  // A limit of 2.7 gives a reach of 2: the floor picks one of the five numbers 0 to 4, and taking
  // off 2 makes that -2 to 2, each equally likely.
  return Math.floor(Math.random() * (2 * reach + 1)) - reach
}
