// What actors touch: the pointer, other actors, and the edges of the stage.
import { emitsPoint, emitsPointAndWaits, registersFor } from '#player/core/eventPairs.ts'
import { repeatOnRisingEdge } from '#player/runtime/pressLoops.ts'
import type { Actor } from '#stage/actor/actor.ts'
import { StageEdge } from '#stage/stageTypes.ts'

import { isUnseenBrush } from '../brush/unseenBrush.ts'
import { findActor, getStage, getStageMouse } from '../stages/stages.ts'

/**
 * The two halves of a pair, on and emit, have to name the same event. For the hold, the emitting
 * half is the one that waits.
 */
export const onActorPress = registersFor('PRESS')
export const emitActorPress = emitsPoint('PRESS')
export const onActorPressIn = registersFor('PRESS_IN')
export const emitActorPressIn = emitsPoint('PRESS_IN')
export const onActorPressOut = registersFor('PRESS_OUT')
export const emitActorPressOut = emitsPoint('PRESS_OUT')
export const argsOnActorPressHold = registersFor('PRESS_HOLD')
export const emitActorPressHoldAndWait = emitsPointAndWaits('PRESS_HOLD')

/**
 * One set for the actors of all stages. An id is kept once however often it is added, so a single
 * unset ends the press.
 */
const pressedActorIds = new Set<string>()

export const setPressedActorId = (id: string): void => void pressedActorIds.add(id)
export const unsetPressedActorId = (id: string): void => void pressedActorIds.delete(id)
export const clearPressedActorIds = (): void => pressedActorIds.clear()
export const checkIfActorPressed = (id: string): boolean => pressedActorIds.has(id)

/**
 * The check gives a result object, of which only a value of exactly true counts; a missing actor
 * gives false.
 */
export const checkIfActorBumpedActor = (id: string, otherId: string): boolean =>
  findActor(id)?.check_bumped(otherId).value === true

/** Boundaries are "__boundary_left" and so on; "__boundary_any" stands for all four. */
export function checkIfActorBumpedBoundary(id: string, boundary: string): boolean {
  const actor = findActor(id)
  // A hidden or missing actor bumps into no edge.
  return !!actor?.get_visible() && actor.check_relation_with_edge('collision', edgeOf(boundary))
}

/** Whether it is the uppermost actor where the pointer was last, but for brushes that nobody sees. */
export function checkIfActorBumpedStageMouse(id: string): boolean {
  const stage = getStage(id)
  const point = getStageMouse(stage)
  const actor = findActor(id)
  // The marks after point rely on the order below: the first call comes after the test that there
  // is a point.
  const isHit = (one: Actor) => one.get_visible() && one.hit_test(point!.x, point!.y)
  if (!stage || !point || !actor || !isHit(actor)) return false
  const place = actor.get_z_index()
  // Only a strictly higher z-index covers: an actor at 3 is covered by a visible one at 5 that the
  // point hits too, but two at 3 both count as touched.
  return !stage.actors.get_actor_ids().some((otherId) => {
    const other = findActor(otherId)
    return other && other.get_z_index() > place && !isUnseenBrush(otherId) && isHit(other)
  })
}

/** Hidden actors leave the stage, too. */
export const checkIfActorLeftStage = (id: string): boolean =>
  findActor(id)?.has_left_stage() ?? false

/**
 * For "__boundary_any" the stage is asked as a whole, not edge by edge, so the 0 in the edges map
 * serves bumping only.
 */
export const checkIfActorLeftBoundary = (id: string, boundary: string): boolean =>
  boundary === ANY_BOUNDARY
    ? checkIfActorLeftStage(id)
    : (findActor(id)?.check_relation_with_edge('overstep', edgeOf(boundary)) ?? false)

type Handler = () => unknown

// Each of these watches at every frame for as long as the page lives.

export const onActorBumpActor = (id: string, otherId: string, handler: Handler): void =>
  repeatOnRisingEdge(() => checkIfActorBumpedActor(id, otherId), handler)

/**
 * The check finds the actor by its id each time it runs, so the watcher holds on to no actor of a
 * stage that has been replaced.
 */
export const onActorBumpBoundary = (id: string, boundary: string, handler: Handler): void =>
  repeatOnRisingEdge(() => checkIfActorBumpedBoundary(id, boundary), handler)

/** Only the pointer, "__mouse", can be bumped into. */
export function onActorBumpPosition(id: string, target: string, handler: Handler): void {
  // Any other target starts no watcher and reports nothing.
  if (target === '__mouse') repeatOnRisingEdge(() => checkIfActorBumpedStageMouse(id), handler)
}

/**
 * An actor that is not found counts as not having left, so its absence alone does not set this
 * off.
 */
export const onActorLeaveStage = (id: string, handler: Handler): void =>
  repeatOnRisingEdge(() => checkIfActorLeftStage(id), handler)

export const onActorLeaveBoundary = (id: string, boundary: string, handler: Handler): void =>
  repeatOnRisingEdge(() => checkIfActorLeftBoundary(id, boundary), handler)

/**
 * Has to stay above edges, which reads it while the module loads; checkIfActorLeftBoundary reads
 * it only when called.
 */
const ANY_BOUNDARY = '__boundary_any'

const edges = new Map<string, number>([
  [ANY_BOUNDARY, 0],
  ['__boundary_left', StageEdge.LEFT],
  ['__boundary_right', StageEdge.RIGHT],
  ['__boundary_top', StageEdge.TOP],
])

/**
 * The bottom has no entry in the map and comes from the fallback, as does any unknown word. With
 * || instead of ?? the 0 of "__boundary_any" would turn into the bottom, too.
 */
const edgeOf = (boundary: string): number => edges.get(boundary) ?? StageEdge.BOTTOM
