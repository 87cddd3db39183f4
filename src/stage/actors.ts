/*
 * Loads, finds and destroys the actors of a stage by id. It keeps no list of its own: lookups go
 * through the shared stage data, and listing goes through that data's scenes. Failures such as an
 * unknown id come back as error values and are not thrown here, so callers have to look at the
 * result.
 */
import { Actor } from './actor/actor.ts'
import type { Point } from './geometry.ts'
import type { StageApp } from './stageApp.ts'
import type { StageData } from './stageData.ts'
import type { StageEvents } from './stageEvents.ts'
import { StageError, StageResult } from './stageResult.ts'
import type { RotationType } from './stageTypes.ts'

interface ActorLoadOptions {
  actor_id: string
  parent_scene_id: string
  position?: Point
  scale?: Point
  rotation?: number
  rotation_type?: RotationType
  visible?: boolean
  group?: string
}

/** The actors of all scenes of one stage. */
export class Actors {
  readonly app: StageApp
  readonly data: StageData
  readonly events: StageEvents

  constructor(app: StageApp, data: StageData, events: StageEvents) {
    this.app = app
    this.data = data
    this.events = events
  }

  load_actor(options: ActorLoadOptions): StageResult<Actor> {
    const { actor_id, parent_scene_id, position, scale } = options
    // The lookup names no scene, so an id has to be unique in the whole stage, not just within its
    // parent scene.
    if (this.data.get_internal_actor(actor_id)) {
      return StageResult.error(`Actor ${actor_id} already exists. Please use new actor id`)
    }
    const parent_scene = this.data.get_internal_scene(parent_scene_id)
    // Checked before the actor is built, so a failed load leaves no half-made actor behind.
    if (!parent_scene) {
      return StageResult.error(
        `Scene ${parent_scene_id} should be loaded before loading actor ${actor_id}`,
      )
    }
    const { app, data, events } = this
    const actor = new Actor({ actor_id, parent_scene, app, data, events })
    if (position) {
      actor.set_position_x(position.x)
      actor.set_position_y(position.y)
    }
    if (scale) actor.set_scale(scale.x, scale.y)
    // These options are compared with undefined because 0 and false are real values: `visible:
    // false` must hide the actor, and a plain truth test would skip it.
    if (options.rotation !== undefined) actor.set_rotation(options.rotation)
    if (options.rotation_type !== undefined) actor.set_rotation_type(options.rotation_type)
    if (options.visible !== undefined) actor.set_visible(options.visible)
    if (options.group !== undefined) actor.set_group(options.group)
    return StageResult.success(actor)
  }

  /**
   * Returns undefined on success; only an unknown id gives an error.
   */
  destroy_actor(actor_id: string): StageError | undefined {
    const actor = this.data.get_internal_actor(actor_id)
    if (!actor) return new StageError(`Cannot find actor ${actor_id}`)
    actor.destroy()
    return undefined
  }

  destroy_all_actors(): void {
    for (const scene of this.data.get_scenes()) {
      for (const actor of scene.get_actors()) actor.destroy()
    }
    this.data.clear_all_actors_cache()
  }

  get_actor_ids(group?: string): string[] {
    // Ids come scene by scene, in the order in which the data lists its scenes.
    return this.data.get_scenes().flatMap((scene) => scene.get_actor_ids(group))
  }

  get_actor(actor_id: string): StageResult<Actor> {
    const actor = this.data.get_internal_actor(actor_id)
    return actor ? StageResult.success(actor) : StageResult.error(`Cannot find actor ${actor_id}`)
  }
}
