import type { StageApp } from '../stageApp.ts'
import type { StageData } from '../stageData.ts'
import { StageError } from '../stageResult.ts'
import type { DebugDraw } from './debugDraw.ts'
import type { box2d, SceneWorld } from './sceneWorld.ts'

/** The worlds of a stage's scenes. What they need is loaded by `init`. */
export class Physics {
  readonly app: StageApp
  readonly data: StageData
  /** By scene. */
  readonly world_list = new Map<string, SceneWorld>()
  /** The library itself, for hosts that make joints and the like. */
  box2d: typeof box2d | undefined
  debug_draw: DebugDraw | undefined
  /** The one that the debug view shows. */
  latest_world: SceneWorld | undefined
  #SceneWorld: typeof SceneWorld | undefined

  constructor(app: StageApp, data: StageData) {
    this.app = app
    this.data = data
  }

  /** With `debug` the shapes of all bodies are drawn above the stage. */
  async init(debug = false): Promise<void> {
    const loaded = await import('./sceneWorld.ts')
    this.box2d = loaded.box2d
    this.#SceneWorld = loaded.SceneWorld
    if (!debug) return
    const { DebugDraw } = await import('./debugDraw.ts')
    const parent = this.app.is_ready() && this.app.get_app().canvas.parentElement
    // Another call may have made the debug view meanwhile.
    if (parent && !this.debug_draw) this.debug_draw = new DebugDraw(this.app, parent)
  }

  /** In place of the world that the scene has. Nothing before `init` is done. */
  create_world(scene_id: string, gravity?: number): SceneWorld | undefined {
    const scene = this.data.get_internal_scene(scene_id)
    if (!this.#SceneWorld || !scene) return undefined
    if (this.world_list.has(scene_id)) this.destroy_world(scene_id)
    const world = new this.#SceneWorld(this.app, this.data, scene, gravity)
    // Behind the world's own step, so that it draws where things are now.
    if (this.debug_draw && !this.world_list.size) this.app.add_frame_callback(this.draw_handler)
    this.world_list.set(scene_id, world)
    this.latest_world = world
    return world
  }

  destroy_world(scene_id: string): StageError | undefined {
    const world = this.world_list.get(scene_id)
    if (!world) return new StageError(`Can not find world with id ${scene_id}`)
    this.world_list.delete(scene_id)
    world.destroy()
    if (this.latest_world === world) this.latest_world = undefined
    if (!this.world_list.size) {
      this.app.remove_frame_callback(this.draw_handler)
      this.draw_handler(0)
    }
    return undefined
  }

  destroy_all_worlds(): void {
    for (const scene_id of this.world_list.keys()) this.destroy_world(scene_id)
  }

  /** A scene that is gone has no world, even if another scene has its id now. */
  get_world(scene_id: string): SceneWorld | undefined {
    const world = this.world_list.get(scene_id)
    if (!world || world.scene !== this.data.get_internal_scene(scene_id)) return undefined
    this.latest_world = world
    return world
  }

  destroy(): void {
    this.destroy_all_worlds()
    this.debug_draw?.destroy()
  }

  readonly draw_handler = (deltaTime: number): void => {
    this.debug_draw?.clear()
    if (deltaTime && this.latest_world) this.debug_draw?.draw(this.latest_world.world)
  }
}
