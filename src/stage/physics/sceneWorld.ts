import { type b2Body, b2ContactFilter, type b2Fixture, b2PolygonShape, b2World } from '@box2d/core'

import type { StageApp } from '../stageApp.ts'
import type { StageData } from '../stageData.ts'
import type { StageScene } from '../stageScene.ts'
import { StageEdge } from '../stageTypes.ts'
import { ActorPhysics } from './actorPhysics.ts'
import {
  DEFAULT_GRAVITY,
  EDGE_DENSITY,
  EDGE_HALF_SIZE,
  PHYSICS_TIME_STEP,
  pixels_to_metres,
  POSITION_ITERATIONS,
  VELOCITY_ITERATIONS,
} from './physicsUnits.ts'
import type { Material } from './rigidBody.ts'
import { TouchRecord } from './touchRecord.ts'

export * as box2d from '@box2d/core'

export interface PhysicsBodyOptions extends Material {
  actor_id: string
  /** Others and the walls stop it. */
  collidable?: boolean
  /** Gravity, forces and drags move it. */
  forceable?: boolean
}

/** Where each wall lies, as seen from the middle of the view. */
const WALL_SIDES: Partial<Record<number, [x: number, y: number]>> = {
  [StageEdge.TOP]: [0, -1],
  [StageEdge.BOTTOM]: [0, 1],
  [StageEdge.LEFT]: [-1, 0],
  [StageEdge.RIGHT]: [1, 0],
}

const EDGES = [StageEdge.TOP, StageEdge.BOTTOM, StageEdge.LEFT, StageEdge.RIGHT]

/** The bodies of one scene. It goes with the scene. */
export class SceneWorld {
  readonly app: StageApp
  readonly data: StageData
  readonly scene: StageScene
  readonly world: b2World
  /** By actor. */
  readonly body_list = new Map<string, ActorPhysics>()
  readonly collision_list = new TouchRecord()
  readonly edge_list = new Map<number, b2Body>()
  /** Where each drag is fastened: a body without shape. */
  readonly mouse_joint_dummy_body: b2Body

  /** Here a gravity above 0 pulls down. 0 counts as none given. */
  constructor(app: StageApp, data: StageData, scene: StageScene, gravity?: number) {
    this.app = app
    this.data = data
    this.scene = scene
    this.world = b2World.Create({ x: 0, y: gravity || DEFAULT_GRAVITY })
    this.world.SetContactListener(this.collision_list)
    this.world.SetContactFilter(new IdFilter((a, b) => this.#mayCollide(a, b)))
    scene.add_listener('destroy', this.on_scene_destroy)
    this.mouse_joint_dummy_body = this.world.CreateBody()
    app.add_frame_callback(this.update)
  }

  /** The same time passes in each frame, however long that takes. */
  readonly update = (): void => {
    this.world.Step(PHYSICS_TIME_STEP, {
      velocityIterations: VELOCITY_ITERATIONS,
      positionIterations: POSITION_ITERATIONS,
    })
  }

  readonly on_scene_destroy = (): void => this.destroy()

  /** In place of the body that the actor has. */
  create_body({ actor_id, ...options }: PhysicsBodyOptions): ActorPhysics | undefined {
    const actor = this.data.get_internal_actor(actor_id)
    if (!actor) return undefined
    this.destroy_body(actor_id)
    const on_destroy = () => this.body_list.delete(actor_id)
    const body = new ActorPhysics(this, actor, { ...options, on_destroy })
    this.body_list.set(actor_id, body)
    return body
  }

  /** Walls right outside the view. What isn't an edge ends the list. */
  create_edges(edges: readonly number[]): void {
    const { width, height } = this.app.get_app_view_size()
    for (const edge of edges) {
      if (this.edge_list.has(edge)) continue
      const side = WALL_SIDES[edge]
      if (!side) return
      const [x, y] = side
      const position = {
        x: x * (pixels_to_metres(width) / 2 + EDGE_HALF_SIZE),
        y: y * (pixels_to_metres(height) / 2 + EDGE_HALF_SIZE),
      }
      const wall = this.world.CreateBody({ position, userData: String(edge) })
      const shape = new b2PolygonShape().SetAsBox(EDGE_HALF_SIZE, EDGE_HALF_SIZE)
      wall.CreateFixture({ shape, density: EDGE_DENSITY })
      this.edge_list.set(edge, wall)
    }
  }

  destroy_edges(edges: readonly number[]): void {
    for (const edge of edges) {
      const wall = this.edge_list.get(edge)
      if (wall) this.world.DestroyBody(wall)
      this.edge_list.delete(edge)
    }
  }

  destroy_body(actor_id: string): void {
    this.body_list.get(actor_id)?.destroy()
  }

  destroy(): void {
    this.app.remove_frame_callback(this.update)
    this.scene.remove_listener('destroy', this.on_scene_destroy)
    for (const body of this.body_list.values()) body.destroy()
    this.destroy_edges([...this.edge_list.keys()])
    this.collision_list.clear()
  }

  get_body(actor_id: string): ActorPhysics | undefined {
    return this.body_list.get(actor_id)
  }

  /** With y up. */
  set_gravity(x: number, y: number): void {
    this.world.SetGravity({ x, y: 0 - y })
    // What sleeps wouldn't notice.
    for (let body = this.world.GetBodyList(); body; body = body.GetNext()) body.SetAwake(true)
  }

  check_bumped(actor_a: string, actor_b: string): boolean {
    return (
      this.#canTouch(actor_a) &&
      this.#canTouch(actor_b) &&
      this.collision_list.has(actor_a, actor_b)
    )
  }

  /** Without an edge, any of them. */
  check_collision_with_edge(actor_id: string, edge?: StageEdge): boolean {
    if (!this.#canTouch(actor_id)) return false
    const edges = edge === undefined ? EDGES : [edge]
    return edges.some((each) => this.collision_list.has(actor_id, String(each)))
  }

  #canTouch(actor_id: string): boolean {
    const actor = this.data.get_internal_actor(actor_id)
    if (!actor || actor.has_left_stage()) return false
    return this.get_body(actor_id)?.is_enabled() ?? false
  }

  #mayCollide(a: string, b: string): boolean {
    const refuses = (id: string, other: string) =>
      this.get_body(id)?.get_collision_filter().has(other)
    return !refuses(a, b) && !refuses(b, a)
  }
}

/** Asks about the ids of two bodies before they touch. */
class IdFilter extends b2ContactFilter {
  readonly #mayCollide: (a: string, b: string) => boolean

  constructor(may_collide: (a: string, b: string) => boolean) {
    super()
    this.#mayCollide = may_collide
  }

  override ShouldCollide(a: b2Fixture, b: b2Fixture): boolean {
    return this.#mayCollide(a.GetBody().GetUserData(), b.GetBody().GetUserData())
  }
}
