/*
 * Loads, switches and destroys scenes by id, and hands back a StageError or a failed StageResult
 * for an unknown id instead of throwing. Scenes are looked up in StageData; what is kept here is
 * the current id, the transition type and one SceneTransition that later switches reuse. A switch
 * records the new id first and then runs the transition, at whose end set_one_scene_visible
 * settles what is seen and fires the event.
 */
import type { SceneTransition } from './sceneTransition.ts'
import type { StageApp } from './stageApp.ts'
import type { StageData } from './stageData.ts'
import type { StageEvents } from './stageEvents.ts'
import { StageError, StageResult } from './stageResult.ts'
import { StageScene } from './stageScene.ts'

/** The scenes of one stage, of which it shows one at a time. */
export class Scenes {
  readonly app: StageApp
  readonly data: StageData
  readonly events: StageEvents
  transition_type = 'none'
  current_scene: string | undefined

  /** Made when the first scene gives way to another, if the host brings transitions. */
  transition: SceneTransition | undefined

  constructor(app: StageApp, data: StageData, events: StageEvents) {
    this.app = app
    this.data = data
    this.events = events
  }

  /** The new scene stays invisible until it is made current. */
  load_scene(scene_id: string, texture_id = ''): StageResult<StageScene> {
    if (this.data.get_internal_scene(scene_id)) {
      return StageResult.error(`Scene ${scene_id} already exists. Please use new scene id`)
    }
    const texture = this.data.get_texture(texture_id)
    // Only an id that was given can fail here; a scene may be loaded without a texture.
    if (texture_id && !texture) {
      return StageResult.error(`Cannot find texture ${texture_id}. Please load texture first`)
    }
    const { app, data, events } = this
    const scene = new StageScene({ id: scene_id, texture, texture_id, data, app, events })
    app.get_scene_container().addChild(scene.container)
    return StageResult.success(scene)
  }

  set_current_scene(scene_id: string, callback?: () => void): StageError | undefined {
    const scene = this.data.get_internal_scene(scene_id)
    if (!scene) return new StageError(`Cannot find scene ${scene_id}`)
    const previous_id = this.current_scene
    // Choosing the current scene again does nothing, and the callback isn't called either.
    if (scene_id === previous_id) return undefined
    const previous =
      previous_id === undefined ? undefined : this.data.get_internal_scene(previous_id)
    if (previous_id !== undefined && !previous) {
      return new StageError(`Cannot find out scene ${previous_id}`)
    }
    // Set before the transition runs, so get_current_scene already names the new scene while the
    // old one is still leaving.
    this.current_scene = scene_id
    // Runs when the transition has completed. If another switch interrupts it, neither the event
    // nor the callback of this one comes.
    const show = () => {
      this.set_one_scene_visible(scene_id)
      callback?.()
    }
    if (previous) this.transition ??= this.app.makers.transition?.(this.app)
    if (previous && this.transition) {
      // A type for which set_transition has no case calls show at once, so the callback may run
      // before this method returns.
      this.transition.set_transition(this.transition_type, previous, scene, show)
    } else {
      show()
    }
    return undefined
  }

  get_current_scene(): string | undefined {
    return this.current_scene
  }

  destroy_scene(scene_id: string): StageResult<{ scene_ids: string[] }> {
    const scene = this.data.get_internal_scene(scene_id)
    if (!scene) return StageResult.error(`Cannot find scene ${scene_id}`)
    scene.destroy()
    // With the id cleared, the next switch counts as a first one and shows its scene without a
    // transition. A stale id would make set_current_scene fail.
    if (this.current_scene === scene_id) this.current_scene = undefined
    return StageResult.success({ scene_ids: this.get_scene_ids() })
  }

  dispose_actors_by_scene(scene_id: string): StageError | undefined {
    const scene = this.data.get_internal_scene(scene_id)
    if (!scene) return new StageError(`Cannot find scene ${scene_id}`)
    for (const actor of scene.get_actors()) actor.destroy()
    // Empties the container of whatever display objects are still in it; the scene itself stays.
    scene.get_actor_container().removeChildren()
    return undefined
  }

  destroy_all_scenes(): void {
    for (const scene of this.data.get_scenes()) scene.destroy()
    this.current_scene = undefined
    // Comes after the loop, which still needs the scenes from this store.
    this.data.clear_all_scenes_cache()
  }

  get_scene_ids(): string[] {
    return this.data.get_scenes().map((scene) => scene.id)
  }

  /**
   * Doesn't touch current_scene. An id that no scene has hides them all, and the event is fired
   * even so.
   */
  set_one_scene_visible(scene_id: string): void {
    for (const scene of this.data.get_scenes()) scene.container.visible = scene.id === scene_id
    this.events.fire('scene:current_scene_changed', scene_id)
  }

  set_transition_type(type: string): StageError | undefined {
    // Distort alone is checked, and a refusal keeps the earlier type. Other strings are stored as
    // they are and count from the next switch on.
    if (type === 'distort' && !this.app.is_webgl()) {
      return new StageError('Only WEBGL support distort transition')
    }
    this.transition_type = type
    return undefined
  }

  get_scene(scene_id: string): StageResult<StageScene> {
    const scene = this.data.get_internal_scene(scene_id)
    return scene ? StageResult.success(scene) : StageResult.error(`Cannot find scene ${scene_id}`)
  }
}
