import { type b2Body, b2PolygonShape, b2World } from '@box2d/core'
import { type b2ParticleSystem, b2ParticleSystemDef } from '@box2d/particles'

import type { StageApp } from '../stageApp.ts'
import type { StageData } from '../stageData.ts'
import type { StageScene } from '../stageScene.ts'
import { StageEdge } from '../stageTypes.ts'
import { ActorPhysics } from './actorPhysics.ts'
import { CollisionFilter } from './collisionFilter.ts'
import { ElasticBody } from './elasticBody.ts'
import { forgetWhatIsGone, letParticlesPass, letQueuesGrow } from './libraryRepairs.ts'
import {
  DEFAULT_GRAVITY,
  EDGE_DENSITY,
  EDGE_HALF_SIZE,
  PARTICLE_RADIUS,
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
  /** Other actors and the walls stop it. */
  collidable?: boolean
  /** Gravity, forces and drags move it. */
  forceable?: boolean
  /** Soft, and always moved by all that. */
  elastic?: boolean
  /** How firmly an elastic body keeps its shape; 0 or none counts as 1. */
  strength?: number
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
  /** The particles of all elastic bodies. */
  readonly particle_system: b2ParticleSystem
  /** By actor. */
  readonly body_list = new Map<string, ActorPhysics>()
  readonly collision_list = new TouchRecord()
  readonly edge_list = new Map<number, b2Body>()
  /** Run after each step. */
  readonly update_callbacks = new Set<() => void>()
  /** Where each drag is fastened: a body without shape. */
  readonly mouse_joint_dummy_body: b2Body

  /** Here a gravity above 0 pulls down. 0 counts as none given. */
  constructor(app: StageApp, data: StageData, scene: StageScene, gravity?: number) {
    this.app = app
    this.data = data
    this.scene = scene
    this.world = b2World.Create({ x: 0, y: gravity || DEFAULT_GRAVITY })
    const particles = new b2ParticleSystemDef()
    particles.radius = PARTICLE_RADIUS
    this.particle_system = this.world.CreateParticleSystem(particles)
    this.world.SetContactListener(this.collision_list)
    const filter = new CollisionFilter((a, b) => this.#mayCollide(a, b))
    this.world.SetContactFilter(filter)
    forgetWhatIsGone(this.world)
    letParticlesPass(this.particle_system, filter)
    letQueuesGrow()
    scene.add_listener('destroy', this.on_scene_destroy)
    this.mouse_joint_dummy_body = this.world.CreateBody()
    app.add_frame_callback(this.update)
  }

  /** The same time passes in each frame, however long that takes. */
  readonly update = (): void => {
    this.world.Step(PHYSICS_TIME_STEP, {
      velocityIterations: VELOCITY_ITERATIONS,
      positionIterations: POSITION_ITERATIONS,
      particleIterations: this.world.CalculateReasonableParticleIterations(PHYSICS_TIME_STEP),
    })
    this.collision_list.read_step(this.particle_system)
    for (const callback of this.update_callbacks) callback()
  }

  readonly on_scene_destroy = (): void => this.destroy()

  /** In place of the body that the actor has. */
  create_body({ actor_id, ...options }: PhysicsBodyOptions): ActorPhysics | undefined {
    const actor = this.data.get_internal_actor(actor_id)
    if (!actor) return undefined
    // Fails where elastic bodies can't be shown, before anything has changed.
    if (options.elastic) ElasticBody.get_max_anchors()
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
    // Particles go with the next step, and there is none.
    this.world.DestroyParticleSystem(this.particle_system)
    this.collision_list.clear()
  }

  get_body(actor_id: string): ActorPhysics | undefined {
    return this.body_list.get(actor_id)
  }

  /** With y up. */
  set_gravity(x: number, y: number): void {
    this.world.SetGravity({ x, y: 0 - y })
    // Sleeping bodies wouldn't notice.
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
    return edges.some(
      (each) => this.edge_list.has(each) && this.collision_list.has(actor_id, String(each)),
    )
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
