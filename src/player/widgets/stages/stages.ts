// The stages that canvas views have made, by the ids of the canvas and of all that stands on it. Only
// through them do operations reach the stage engine: it is loaded for works with a canvas alone.
import type { Point } from '#player/core/eventPairs.ts'
import type { Actor } from '#stage/actor/actor.ts'
import type { RumpleStage } from '#stage/components/rumpleStage.ts'

const stages = new Map<string, RumpleStage>()
const pointers = new WeakMap<RumpleStage, Point>()
/** Tasks that still need a stage, such as an actor on its way. */
const uses = new WeakMap<RumpleStage, Set<Promise<unknown>>>()
/** Stages whose view is gone, with what destroys them. */
const retired = new Map<RumpleStage, () => void>()

export const getStage = (id: string): RumpleStage | undefined => stages.get(id)

export function setStage(id: string, stage: RumpleStage): void {
  const previous = stages.get(id)
  stages.set(id, stage)
  if (previous !== stage) releaseIfDone(previous)
}

/** Other ids of the same stage still lead to it. */
export function deleteStage(id: string): void {
  const stage = stages.get(id)
  if (!stage) return
  pointers.delete(stage)
  stages.delete(id)
  releaseIfDone(stage)
}

/** Where the pointer was last, in stage units with y up. It stays when the pointer is lifted. */
export const getStageMouse = (stage: RumpleStage | undefined): Point | undefined =>
  stage && pointers.get(stage)

export function setStageMouse(stage: RumpleStage | undefined, point: Point): void {
  if (stage) pointers.set(stage, point)
}

export function getActor(id: string): Actor | undefined {
  const actor = findActor(id)
  if (!actor && stages.has(id)) console.error('get_actor error')
  return actor
}

/** As getActor, but without a complaint: for code that asks at every frame. */
export function findActor(id: string): Actor | undefined {
  const found = stages.get(id)?.actors.get_actor(id)
  return found && !found.is_error(found.value) ? found.value : undefined
}

/** Keeps the stage until the task is done, whatever becomes of its view. */
export async function whileUsing<T>(stage: RumpleStage, task: Promise<T>): Promise<T> {
  const tasks = uses.get(stage) ?? new Set()
  uses.set(stage, tasks.add(task))
  try {
    return await task
  } finally {
    tasks.delete(task)
    releaseIfDone(stage)
  }
}

/**
 * For a stage whose view is gone. Programs go on with its actors, until the canvas is drawn again
 * and has put its new stage under all their ids.
 */
export function retireStage(stage: RumpleStage, destroy: () => void): void {
  retired.set(stage, destroy)
  releaseIfDone(stage)
}

function releaseIfDone(stage: RumpleStage | undefined): void {
  const destroy = stage && retired.get(stage)
  if (!destroy || uses.get(stage)?.size) return
  // Nobody sees it any more: thirty of them would hold half a gigabyte.
  stage.get_view().width = 0
  if ([...stages.values()].includes(stage)) return
  retired.delete(stage)
  destroy()
}
