import type { b2Body, b2Vec2 } from '@box2d/core'
import {
  b2ParticleFlag,
  type b2ParticleGroup,
  b2ParticleGroupFlag,
  type b2ParticleTriad,
} from '@box2d/particles'

import type { Actor } from '../actor/actor.ts'
import { get_actor_center } from '../actor/actorPlacement.ts'
import { type Anchor, SoftFilter } from '../effects/softFilter.ts'
import { type Point, rotate_point } from '../geometry.ts'
import { PhysicsBodyType } from '../stageTypes.ts'
import { bandOf } from '../textures/textureShape.ts'
import { ElasticDrag } from './elasticDrag.ts'
import { type ElasticShape, fillShape, type Triangle } from './elasticShape.ts'
import type { PhysicsBody } from './physicsBody.ts'
import { metres_to_pixels, outline_point_to_metres, pixels_to_metres } from './physicsUnits.ts'
import type { SceneWorld } from './sceneWorld.ts'

const ORIGIN = { x: 0, y: 0 }

/** Asks the world's filter about each of their contacts. */
const PARTICLE_FLAGS =
  b2ParticleFlag.b2_elasticParticle |
  b2ParticleFlag.b2_particleContactFilterParticle |
  b2ParticleFlag.b2_fixtureContactFilterParticle

let maxAnchors: number | undefined

/** A body of particles that hold together. The actor's picture bends with them. */
export class ElasticBody implements PhysicsBody {
  /** How many points of a picture the page's graphics device can move. */
  static get_max_anchors(): number {
    if (maxAnchors === undefined) {
      const context = document.createElement('canvas').getContext('webgl')
      if (!context) throw new Error('[Elastic Body]: WebGL not supported')
      const vectors: number = context.getParameter(context.MAX_FRAGMENT_UNIFORM_VECTORS)
      // Five for each triangle, and about two triangles for each point.
      maxAnchors = Math.floor((Math.floor(vectors / 5) - 1) / 2)
    }
    return maxAnchors
  }

  readonly type = PhysicsBodyType.ELASTIC
  readonly scene_world: SceneWorld
  readonly actor: Actor
  /** How firmly the particles hold together. */
  strength: number
  /** There while the body is on. */
  particle_group: b2ParticleGroup | undefined
  /** While there is no group. */
  position_cache: Point = { x: 0, y: 0 }
  /** The actor's, when the group was made. */
  start_rotation: number
  soft_filter: SoftFilter | undefined
  /** From the middle of the picture to the middle of all particles, when the group was made. */
  #anchorOffset: Point = { x: 0, y: 0 }
  /** From there to each particle. */
  #restOffsets: Point[] = []
  /** The particles lie within the picture, the corners of its triangles a little beyond. */
  #meshScale = 1
  #drag: ElasticDrag | undefined

  constructor(scene_world: SceneWorld, actor: Actor, strength: number) {
    ElasticBody.get_max_anchors()
    this.scene_world = scene_world
    this.actor = actor
    this.strength = strength
    this.start_rotation = actor.get_pixi_rotation()
  }

  /** The present particles stay when the actor's look has no room for any. */
  init(position: Point): void {
    const shape = this.generate_position_data()
    if (!shape) return
    const velocity = this.get_linear_velocity()
    this.clear()
    this.start_rotation = this.actor.get_pixi_rotation()
    const group = this.scene_world.particle_system.CreateParticleGroup({
      positionData: shape.points,
      flags: PARTICLE_FLAGS,
      groupFlags: b2ParticleGroupFlag.b2_solidParticleGroup,
      color: { r: 1, g: 1, b: 1, a: 0.5 },
      strength: this.strength,
      position,
      angle: this.start_rotation,
      userData: this.actor.id,
    })
    this.particle_group = group
    const anchor = middleOf(this.#positions())
    this.#anchorOffset = { x: anchor.x - position.x, y: anchor.y - position.y }
    this.#restOffsets = this.#positions().map(({ x, y }) => ({ x: x - anchor.x, y: y - anchor.y }))
    // Or an actor that changes its costumes all the time would never fall.
    this.set_linear_velocity(velocity.x, velocity.y)
    this.#drag?.hold(group)
    this.#bendPicture(group, shape)
  }

  clear(): void {
    this.position_cache = this.get_position()
    this.particle_group?.DestroyParticles(false)
    this.particle_group = undefined
    if (!this.soft_filter) return
    this.actor.sprite.filters = [...this.soft_filter.filters_cache]
    this.soft_filter = undefined
  }

  destroy(): void {
    this.clear()
  }

  is_enabled(): boolean {
    return this.particle_group !== undefined
  }

  set_enabled(is_enabled: boolean): void {
    if (is_enabled === this.is_enabled()) return
    if (!is_enabled) return this.clear()
    const { x, y } = get_actor_center(this.actor, this.actor.sprite.position)
    this.init({ x: pixels_to_metres(x), y: pixels_to_metres(y) })
  }

  // Particles always fall, collide and turn.
  set_dynamic(): void {}
  set_sensor(): void {}
  set_fixed_rotation(): void {}
  refilter(): void {}

  set_strength(strength: number): void {
    this.strength = strength
    const group = this.particle_group
    if (!group) return
    group.m_strength = strength
    for (const triad of this.#triads(group)) triad.strength = strength
  }

  get_linear_velocity(): Point {
    const { x, y } = middleOf(this.#ofGroup(this.scene_world.particle_system.GetVelocityBuffer()))
    return { x, y: 0 - y }
  }

  set_linear_velocity(x: number, y: number): void {
    const velocities = this.#ofGroup(this.scene_world.particle_system.GetVelocityBuffer())
    for (const velocity of velocities) velocity.Set(x, 0 - y)
  }

  /** The turn that brings the particles' first places nearest to the present ones. */
  get_particle_group_rotation(): number {
    const anchor = middleOf(this.#positions())
    let sine = 0
    let cosine = 0
    this.#positions().forEach(({ x, y }, index) => {
      const rest = this.#restOffsets[index]!
      const [dx, dy] = [x - anchor.x, y - anchor.y]
      sine += rest.x * dy - rest.y * dx
      cosine += rest.x * dx + rest.y * dy
    })
    return Math.atan2(sine, cosine)
  }

  get_rotation(): number {
    return this.start_rotation + this.get_particle_group_rotation()
  }

  set_rotation(angle: number): void {
    const centre = this.get_position()
    const turn = angle - this.get_rotation()
    for (const position of this.#positions()) position.Copy(rotate_point(position, centre, turn))
    if (!this.particle_group) this.start_rotation = angle
  }

  get_position(): Point {
    if (!this.particle_group) return this.position_cache
    const anchor = middleOf(this.#positions())
    const offset = rotate_point(this.#anchorOffset, ORIGIN, this.get_particle_group_rotation())
    return { x: anchor.x - offset.x, y: anchor.y - offset.y }
  }

  set_position({ x, y }: Point): void {
    const from = this.get_position()
    for (const position of this.#positions()) {
      position.Set(position.x + x - from.x, position.y + y - from.y)
    }
  }

  apply_force(force: Point): void {
    this.particle_group?.ApplyForce(force)
  }

  get_dragged_body(point: Point): b2Body {
    this.#drag = new ElasticDrag(this.scene_world, this.particle_group, point)
    return this.#drag.body
  }

  on_end_drag(): void {
    this.#drag?.end()
    this.#drag = undefined
  }

  /** Moves the points of the picture to their particles. */
  on_tick(): void {
    if (!this.soft_filter) return
    const { width, height } = this.actor.app.get_app_view_size()
    const toCanvas = ({ x, y }: Point): Point => ({
      x: metres_to_pixels(x) + width / 2,
      y: metres_to_pixels(y) + height / 2,
    })
    const anchor = middleOf(this.#positions())
    const turn = this.get_particle_group_rotation()
    const anchors = this.#positions().map(({ x, y }, index): Anchor => {
      const rest = rotate_point(this.#restOffsets[index]!, ORIGIN, turn)
      const beyond = this.#meshScale - 1
      const still = { x: anchor.x + rest.x, y: anchor.y + rest.y }
      return [
        toCanvas({ x: still.x + rest.x * beyond, y: still.y + rest.y * beyond }),
        toCanvas({ x: x + rest.x * beyond, y: y + rest.y * beyond }),
      ]
    })
    this.soft_filter.set_anchors(anchors, width, height)
  }

  generate_position_data(): ElasticShape | undefined {
    const { data, sprite, current_style } = this.actor
    const texture = current_style && data.get_texture(current_style.texture_id)
    const outline = texture ? bandOf(texture) : []
    if (!texture || !outline.length) return undefined
    const { particle_system } = this.scene_world
    return fillShape(
      outline.map((point) => outline_point_to_metres(point, texture, sprite.scale)),
      {
        radius: particle_system.GetRadius(),
        stride: particle_system.GetParticleStride(),
        max_anchors: ElasticBody.get_max_anchors(),
      },
    )
  }

  /** Only WebGL can do this. The triangles of a shape that is thinner than a particle would miss most of it. */
  #bendPicture(group: b2ParticleGroup, { triangles, thickness }: ElasticShape): void {
    const { app, sprite } = this.actor
    const radius = this.scene_world.particle_system.GetRadius()
    const width = pixels_to_metres(this.actor.get_width())
    const height = pixels_to_metres(this.actor.get_height())
    if (!app.is_webgl() || thickness < 2 * radius) return
    const room = radius * Math.SQRT2
    this.#meshScale = Math.hypot(width + room, height + room) / Math.hypot(width, height)
    const bent = triangles.length ? triangles : this.#ownTriangles(group)
    // All particles of a slanting line stand in one row.
    if (!bent.length) return
    this.soft_filter = new SoftFilter({
      max_num_anchors: group.GetParticleCount(),
      triangles: bent,
    })
    this.soft_filter.filters_cache = sprite.filters ?? []
    sprite.filters = [this.soft_filter]
    this.on_tick()
  }

  #ownTriangles(group: b2ParticleGroup): Triangle[] {
    const first = group.GetBufferIndex()
    return this.#triads(group).map(({ indexA, indexB, indexC }) => [
      indexA - first,
      indexC - first,
      indexB - first,
    ])
  }

  /** The library's own triangles: they pull particles back into shape. */
  #triads(group: b2ParticleGroup): b2ParticleTriad[] {
    const { particle_system } = this.scene_world
    return particle_system
      .GetTriads()
      .slice(0, particle_system.GetTriadCount())
      .filter(({ indexA }) => group.ContainsParticle(indexA))
  }

  #positions(): b2Vec2[] {
    return this.#ofGroup(this.scene_world.particle_system.GetPositionBuffer())
  }

  #ofGroup(buffer: b2Vec2[]): b2Vec2[] {
    const group = this.particle_group
    if (!group) return []
    return buffer.slice(group.GetBufferIndex(), group.GetBufferIndex() + group.GetParticleCount())
  }
}

function middleOf(points: readonly Point[]): Point {
  const sum = { x: 0, y: 0 }
  for (const { x, y } of points) {
    sum.x += x
    sum.y += y
  }
  const count = points.length || 1
  return { x: sum.x / count, y: sum.y / count }
}
