/*
 * Gives an actor a Box2D body whose fixtures are cut from the outline of its present picture. The
 * body starts static and disabled. `init` places it and builds the fixtures, and has to run again
 * when the picture changes. `fixture_def` holds what new fixtures start with, while most setters
 * work on the fixtures that exist. Positions and forces pass through unchanged with y down, but
 * velocities are flipped, since callers count them with y up.
 */
import { type b2Body, b2BodyType, type b2Fixture, b2PolygonShape, b2Vec2 } from '@box2d/core'

import type { Actor } from '../actor/actor.ts'
import type { Point } from '../geometry.ts'
import { PhysicsBodyType } from '../stageTypes.ts'
import type { PhysicsBody } from './physicsBody.ts'
import {
  DEFAULT_DENSITY,
  DEFAULT_FRICTION,
  DEFAULT_RESTITUTION,
  MIN_THICKNESS,
  outline_point_to_metres,
} from './physicsUnits.ts'
import type { SceneWorld } from './sceneWorld.ts'

/** What a body's surface and weight are like; 0 or none takes the default. */
export interface Material {
  density?: number
  friction?: number
  restitution?: number
}

/** Setters of fixtures, by the kinds that `set_physics_property` takes. */
const PROPERTIES = ['SetDensity', 'SetFriction', 'SetRestitution'] as const

/**
 * With `I` at 0 forces can move such a body but can't make it spin.
 */
const SMALLEST_MASS = { mass: 1, center: new b2Vec2(), I: 0 }

/** A body with the shape of the actor's picture. */
export class NormalBody implements PhysicsBody {
  readonly type = PhysicsBodyType.NORMAL
  readonly scene_world: SceneWorld
  readonly actor: Actor
  readonly body: b2Body
  /**
   * Copied into each new fixture, so a value written here outlasts a change of look. One written
   * to the fixtures alone is lost with them.
   */
  readonly fixture_def: Required<Material> & { isSensor: boolean }
  #fixtures: b2Fixture[] = []

  constructor(scene_world: SceneWorld, actor: Actor, material: Material) {
    this.scene_world = scene_world
    this.actor = actor
    this.body = scene_world.world.CreateBody({
      type: b2BodyType.b2_staticBody,
      enabled: false,
      fixedRotation: true,
      userData: actor.id,
    })
    this.fixture_def = {
      density: material.density || DEFAULT_DENSITY,
      friction: material.friction || DEFAULT_FRICTION,
      restitution: material.restitution || DEFAULT_RESTITUTION,
      isSensor: false,
    }
  }

  init(position: Point): void {
    // Old fixtures go first, or the body would keep the shape of its former look beside the new
    // one. The list is emptied with them, as the setters must not touch destroyed fixtures.
    for (const fixture of this.#fixtures) this.body.DestroyFixture(fixture)
    this.#fixtures = []
    this.body.SetTransformVec(position, this.actor.get_pixi_rotation())
    const texture_id = this.actor.current_style?.texture_id
    if (texture_id !== undefined) this.create_fixture(texture_id)
  }

  /**
   * Each piece of the outline is scaled to metres, cut into polygons that the library accepts, and
   * added as one fixture per polygon. An unknown texture, or one without pieces, leaves the body
   * without a shape.
   */
  create_fixture(texture_id: string): void {
    const { data, sprite } = this.actor
    const texture = data.get_texture(texture_id)
    if (!texture) return
    for (const piece of data.get_texture_convex_groups(texture_id) ?? []) {
      const corners = piece.map((point) => outline_point_to_metres(point, texture, sprite.scale))
      for (const polygon of cutIntoFans(corners)) {
        if (isThin(polygon)) continue
        const shape = new b2PolygonShape().Set(polygon)
        this.#fixtures.push(this.body.CreateFixture({ ...this.fixture_def, shape }))
      }
    }
  }

  destroy(): void {
    this.scene_world.world.DestroyBody(this.body)
  }

  is_enabled(): boolean {
    return this.body.IsEnabled()
  }

  set_enabled(is_enabled: boolean): void {
    this.body.SetEnabled(is_enabled)
  }

  set_dynamic(is_dynamic: boolean): void {
    // The type has to change before the mass is read or set: a static body has mass 0, and the
    // library ignores `SetMassData` for it.
    this.body.SetType(is_dynamic ? b2BodyType.b2_dynamicBody : b2BodyType.b2_staticBody)
    // Without a picture, or with a mass of 0, nothing would move it.
    if (is_dynamic && !this.body.GetMass()) this.body.SetMassData(SMALLEST_MASS)
  }

  set_fixed_rotation(is_fixed: boolean): void {
    this.body.SetFixedRotation(is_fixed)
  }

  set_sensor(is_sensor: boolean): void {
    if (this.fixture_def.isSensor === is_sensor) return
    // Kept for fixtures that a later `init` makes; the loop below changes only those that exist.
    this.fixture_def.isSensor = is_sensor
    for (const fixture of this.#fixtures) fixture.SetSensor(is_sensor)
    this.#wake()
  }

  set_mass(mass: number): void {
    // Whatever one multiplies 0 by, it stays.
    if (!this.fixture_def.density) this.set_density(DEFAULT_DENSITY)
    // Mass grows in step with density, so the density is scaled by wanted over present mass. With
    // density 1 and mass 4, a wanted mass of 10 gives 1 * 10 / 4 = 2.5. Where the mass is 0,
    // dividing by 1 keeps the density finite.
    this.set_density((this.fixture_def.density * mass) / (this.get_mass() || 1))
  }

  /** 0 unless it can move. */
  get_mass(): number {
    return this.body.GetMass()
  }

  /**
   * Unlike friction and restitution, the density is also stored in `fixture_def`, so it survives a
   * new look. `SetDensity` alone leaves the body's mass as it was; `ResetMassData` sums it up
   * again from the fixtures.
   */
  set_density(density: number): void {
    this.fixture_def.density = density
    this.set_physics_property(0, density)
    this.body.ResetMassData()
  }

  get_density(): number {
    // The setters treat the fixtures alike, so the first one speaks for them. Without a shape the
    // answer is 0.
    return this.#fixtures[0]?.GetDensity() ?? 0
  }

  /** Until the next change of the actor's look. */
  set_friction(friction: number): void {
    this.set_physics_property(1, friction)
  }

  get_friction(): number {
    return this.#fixtures[0]?.GetFriction() ?? 0
  }

  /** Until the next change of the actor's look. */
  set_restitution(restitution: number): void {
    this.set_physics_property(2, restitution)
  }

  get_restitution(): number {
    return this.#fixtures[0]?.GetRestitution() ?? 0
  }

  /** Kind 0 is the density, 1 the friction, 2 the restitution. */
  set_physics_property(kind: number, value: number): void {
    // A kind outside 0 to 2 is ignored.
    const property = PROPERTIES[kind]
    if (!property) return
    for (const fixture of this.#fixtures) fixture[property](value)
    // A body that touches others already would keep the old value there.
    for (let edge = this.body.GetContactList(); edge; edge = edge.next) {
      edge.contact.ResetFriction()
      edge.contact.ResetRestitution()
    }
    this.#wake()
  }

  get_linear_velocity(): Point {
    const { x, y } = this.body.GetLinearVelocity()
    // Written as `0 - y` because `-y` would turn a resting 0 into -0.
    return { x, y: 0 - y }
  }

  set_linear_velocity(x: number, y: number): void {
    this.body.SetLinearVelocity({ x, y: 0 - y })
  }

  get_rotation(): number {
    return this.body.GetAngle()
  }

  set_rotation(angle: number): void {
    this.body.SetAngle(angle)
    this.#wake()
  }

  get_position(): Point {
    return this.body.GetPosition()
  }

  set_position(position: Point): void {
    this.body.SetTransformVec(position, this.body.GetAngle())
    this.#wake()
  }

  apply_force(force: Point): void {
    this.body.ApplyForceToCenter(force)
  }

  /**
   * The library keeps its decision for a pair that is already close, so a changed filter takes
   * effect there only when the fixtures ask for a new one.
   */
  refilter(): void {
    for (const fixture of this.#fixtures) fixture.Refilter()
  }

  /**
   * A rigid body is pulled as a whole, so the point of the drag doesn't matter here.
   */
  get_dragged_body(): b2Body {
    return this.body
  }

  on_end_drag(): void {}

  on_tick(): void {}

  /** Wakes the bodies that rest on this one, too: they would go on sleeping in the air. */
  #wake(): void {
    this.body.SetAwake(true)
    for (let edge = this.body.GetContactList(); edge; edge = edge.next) edge.other.SetAwake(true)
  }
}

/** The library takes 8 corners at most. */
function cutIntoFans(corners: readonly Point[]): Point[][] {
  // Each fan starts at corner 0 and takes up to seven more, moving on by six so that neighbours
  // share a corner and leave no gap. Ten corners give 0 with 1 to 7, then 0 with 7 to 9. Fewer
  // than three corners give nothing.
  const fans: Point[][] = []
  for (let start = 1; start < corners.length - 1; start += 6) {
    fans.push([corners[0]!, ...corners.slice(start, start + 7)])
  }
  return fans
}

/**
 * Compares the area with the longest distance from the first corner, which together give a rough
 * thickness. A strip of 2 by 0.005 has area 0.01, below 0.01 * 2, and is thin; one of 2 by 0.1 has
 * 0.2 and is kept. Corners that all coincide give 0 <= 0 and count as thin.
 */
function isThin([first, ...others]: readonly Point[]): boolean {
  const sides = others.map(({ x, y }) => ({ x: x - first!.x, y: y - first!.y }))
  const reach = Math.max(...sides.map(({ x, y }) => Math.hypot(x, y)))
  const area = sides.slice(1).reduce((sum, side, index) => {
    // `index` counts in the shortened list, so here it points at the side before `side`.
    const before = sides[index]!
    return sum + Math.abs(before.x * side.y - before.y * side.x) / 2
  }, 0)
  return area <= MIN_THICKNESS * reach
}
