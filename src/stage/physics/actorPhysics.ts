/*
 * Couples one actor to a rigid or an elastic body in the scene's physics world. It replaces the
 * actor's own position and rotation setters, so that whatever moves the actor moves its bodies
 * too, and keeps the originals to move the picture alone. At each frame the picture takes over the
 * body's place, changed flags take effect, and lasting forces push once. A drag pulls the body
 * with a mouse joint instead of placing the actor. Destroying it gives the actor its own setters
 * back and completes the forces that were still running.
 */
import { b2JointType, type b2MouseJoint } from '@box2d/core'
import type { FederatedPointerEvent } from 'pixi.js'

import type { Actor, ActorChange } from '../actor/actor.ts'
import { get_actor_center } from '../actor/actorPlacement.ts'
import {
  is_in_view_rect,
  normalize_angle,
  type Point,
  rad_to_deg,
  rotate_point,
} from '../geometry.ts'
import { followPointer, type PointerDrag } from '../pointerDrag.ts'
import type { StageEdge } from '../stageTypes.ts'
import { ElasticBody } from './elasticBody.ts'
import type { PhysicsBody } from './physicsBody.ts'
import {
  DRAG_DAMPING,
  DRAG_FORCE_PER_MASS,
  DRAG_STIFFNESS,
  metres_to_pixels,
  PHYSICS_TIME_STEP,
  pixels_to_metres,
} from './physicsUnits.ts'
import { type Material, NormalBody } from './rigidBody.ts'
import type { SceneWorld } from './sceneWorld.ts'

interface ActorPhysicsOptions extends Material {
  collidable?: boolean
  forceable?: boolean
  elastic?: boolean
  strength?: number
  on_destroy: () => void
}

/**
 * A force that is repeated frame by frame until its time is over; on_complete is also called if
 * the physics is destroyed earlier.
 */
interface TimedForce {
  /** In seconds. */
  time: number
  x: number
  y: number
  on_complete?: () => void
}

/** A body that once got another value would never come back. */
const areFinite = (...values: number[]) => values.every(Number.isFinite)

/** The physics of one actor: the picture follows the body, and the body what the stage does. */
export class ActorPhysics {
  readonly scene_world: SceneWorld
  readonly actor: Actor
  readonly actor_id: string
  collidable: boolean
  forceable: boolean
  elastic = false
  group_strength: number
  physics_body: PhysicsBody
  /**
   * Holds actor ids and stage edges together, the edges turned into strings.
   */
  readonly collision_filter = new Set<string>()
  /** One function for each force that lasts, with what follows when it is over. */
  readonly force_handler_cache = new Map<() => void, (() => void) | undefined>()
  /** The actor has changed its look while the body was off. */
  should_recreate_body = false
  mouse_joint: b2MouseJoint | undefined
  /**
   * The actor's original setter, bound to it. Following the body goes through this one, as the
   * replacement would write the place straight back into the bodies.
   */
  readonly fork_set_pixi_position: Actor['set_pixi_position']
  readonly fork_set_pixi_rotation: Actor['set_pixi_rotation']
  /** By type. Bodies that aren't in use follow what the stage does, too. */
  readonly bodies_cache: PhysicsBody[] = []
  readonly #normalBody: NormalBody
  #elasticBody: ElasticBody | undefined
  readonly #onDestroy: () => void
  #drag: PointerDrag | undefined

  constructor(scene_world: SceneWorld, actor: Actor, options: ActorPhysicsOptions) {
    const { collidable = false, forceable = false, elastic = false, strength, ...others } = options
    this.scene_world = scene_world
    this.actor = actor
    this.actor_id = actor.id
    this.collidable = collidable
    this.forceable = forceable
    // A strength of 0 counts as missing here and becomes 1.
    this.group_strength = strength || 1
    this.#onDestroy = others.on_destroy
    this.#normalBody = new NormalBody(scene_world, actor, others)
    this.physics_body = this.#normalBody
    this.bodies_cache[this.#normalBody.type] = this.#normalBody
    this.#recreateBody()
    this.update_body_state()
    scene_world.app.add_frame_callback(this.#onFrame)
    // The originals have to be bound before the next lines replace them, or they would lead back
    // to the replacements.
    this.fork_set_pixi_position = actor.set_pixi_position.bind(actor)
    this.fork_set_pixi_rotation = actor.set_pixi_rotation.bind(actor)
    actor.set_pixi_position = this.#moveWithBody
    actor.set_pixi_rotation = this.#turnWithBody
    actor.add_listener('change', this.#onChange)
    actor.add_listener('drag_start', this.#onDragStart)
    actor.add_listener('destroy', this.#onActorDestroy)
    // Comes last because it reads the place and speed of the normal body, which must be set up by
    // then. For false it returns at once.
    this.set_elastic(elastic)
  }

  /** Tells programs that wait for the end of a force. */
  destroy(): void {
    const { actor } = this
    this.scene_world.app.remove_frame_callback(this.#onFrame)
    actor.remove_listener('change', this.#onChange)
    actor.remove_listener('drag_start', this.#onDragStart)
    actor.remove_listener('destroy', this.#onActorDestroy)
    // The joint has to go before the bodies: Box2D destroys a body's joints along with it, and the
    // joint must not be destroyed twice.
    this.#endDrag()
    for (const body of this.bodies_cache) body.destroy()
    actor.set_pixi_position = this.fork_set_pixi_position
    actor.set_pixi_rotation = this.fork_set_pixi_rotation
    this.#onDestroy()
    // Copied before the map is emptied, and called at the very end, when the actor has its own
    // setters back.
    const completions = [...this.force_handler_cache.values()]
    this.force_handler_cache.clear()
    for (const on_complete of completions) on_complete?.()
  }

  /** Only what collides or can be moved has a body that is on. What merely moves passes through others. */
  update_body_state(): void {
    const body = this.physics_body
    const is_enabled = this.is_enabled()
    body.set_enabled(is_enabled)
    // Leaves should_recreate_body as it is, so a change of look made while the body is off is
    // caught up with when it comes on.
    if (!is_enabled) return
    if (this.should_recreate_body) this.#recreateBody()
    // Collidable alone gives a solid body that forces don't move, forceable alone a moving one
    // that only senses contacts, and both together a solid moving one.
    body.set_dynamic(this.forceable)
    body.set_sensor(this.forceable && !this.collidable)
  }

  get_normal_body(): NormalBody {
    return this.#normalBody
  }

  /** Made when it is first needed. */
  get_elastic_body(): ElasticBody {
    if (!this.#elasticBody) {
      this.#elasticBody = new ElasticBody(this.scene_world, this.actor, this.group_strength)
      this.bodies_cache[this.#elasticBody.type] = this.#elasticBody
    }
    return this.#elasticBody
  }

  /** The middle of the picture if the actor stood there. */
  convert_pixi_to_physics_position(position: Point): Point {
    const { x, y } = get_actor_center(this.actor, position)
    return { x: pixels_to_metres(x), y: pixels_to_metres(y) }
  }

  convert_physics_to_pixi_position(x: number, y: number, angle: number): Point {
    const centre = { x: metres_to_pixels(x), y: metres_to_pixels(y) }
    const { pivot, scale } = this.actor.sprite
    // The body's place is the middle of the picture, the sprite's place is its pivot. With the
    // middle at (100, 50), a pivot of (10, 0) and a scale of 2, the upright place is (120, 50),
    // and a quarter turn about the middle makes it (100, 70).
    const upright = { x: centre.x + pivot.x * scale.x, y: centre.y + pivot.y * scale.y }
    return rotate_point(upright, centre, angle)
  }

  add_ids_to_collision_filter(ids: readonly string[]): void {
    const { size } = this.collision_filter
    for (const id of ids) this.collision_filter.add(id)
    // A larger set means that at least one id was new; repeated ids cause no refiltering.
    if (this.collision_filter.size > size) this.physics_body.refilter()
  }

  /** Actors that meet from now on collide again. */
  remove_ids_from_collision_filter(ids: readonly string[]): void {
    for (const id of ids) this.collision_filter.delete(id)
  }

  prevent_collision_with_actors(actor_ids: readonly string[]): void {
    this.add_ids_to_collision_filter(actor_ids)
  }

  prevent_collision_with_edges(edges: readonly StageEdge[]): void {
    this.add_ids_to_collision_filter(edges.map(String))
  }

  enable_collision_with_actors(actor_ids: readonly string[]): void {
    this.remove_ids_from_collision_filter(actor_ids)
  }

  enable_collision_with_edges(edges: readonly StageEdge[]): void {
    this.remove_ids_from_collision_filter(edges.map(String))
  }

  /** From the next frame on. */
  set_collidable(collidable: boolean): void {
    this.collidable = collidable
  }

  /** From the next frame on. */
  set_forceable(forceable: boolean): void {
    this.forceable = forceable
  }

  is_enabled(): boolean {
    // A hidden actor takes no part in the physics, whatever its flags say.
    return this.actor.get_visible() && (this.collidable || this.forceable)
  }

  is_dynamic(): boolean {
    return this.forceable
  }

  set_fixed_rotation(is_fixed: boolean): void {
    for (const body of this.bodies_cache) body.set_fixed_rotation(is_fixed)
  }

  get_collision_filter(): Set<string> {
    return this.collision_filter
  }

  /**
   * Mass, density, friction and restitution belong to the normal body, and are read and written
   * there even while the elastic one is in use.
   */
  set_mass(mass: number): void {
    this.#normalBody.set_mass(mass)
  }

  get_mass(): number {
    return this.#normalBody.get_mass()
  }

  set_density(density: number): void {
    this.#normalBody.set_density(density)
  }

  get_density(): number {
    return this.#normalBody.get_density()
  }

  set_friction(friction: number): void {
    this.#normalBody.set_friction(friction)
  }

  get_friction(): number {
    return this.#normalBody.get_friction()
  }

  set_restitution(restitution: number): void {
    this.#normalBody.set_restitution(restitution)
  }

  get_restitution(): number {
    return this.#normalBody.get_restitution()
  }

  /** The body goes on where it was, as fast as it was. */
  set_elastic(elastic: boolean): void {
    if (elastic === this.elastic) return
    const next = elastic ? this.get_elastic_body() : this.#normalBody
    // Must happen while physics_body is still the old one, since the joint holds on to it and it
    // is the one to be told that the drag is over.
    this.#endDrag()
    const angle = this.physics_body.get_rotation()
    const position = { ...this.physics_body.get_position() }
    const velocity = this.physics_body.get_linear_velocity()
    this.physics_body.set_enabled(false)
    this.physics_body = next
    this.elastic = elastic
    // A change of look rebuilds only the body in use, so the normal one may be out of date when it
    // returns.
    this.should_recreate_body = !elastic
    this.update_body_state()
    // These follow update_body_state, because a rebuilt body is initialised at the actor's
    // position and would lose values set earlier.
    next.set_rotation(angle)
    next.set_position(position)
    next.set_linear_velocity(velocity.x, velocity.y)
  }

  set_strength(strength: number): void {
    this.group_strength = strength
    this.#elasticBody?.set_strength(strength)
  }

  get_strength(): number {
    return this.group_strength
  }

  /** In metres a second, with y up. */
  get_linear_velocity(): Point {
    return this.physics_body.get_linear_velocity()
  }

  set_linear_velocity(x: number, y: number): void {
    if (areFinite(x, y)) this.physics_body.set_linear_velocity(x, y)
  }

  /** In newtons, with y up, for one frame. */
  apply_force(x: number, y: number): void {
    if (areFinite(x, y)) this.physics_body.apply_force({ x, y: 0 - y })
  }

  apply_force_in_time({ time, x, y, on_complete }: TimedForce): void {
    // The number of frames to push. With a step of a sixtieth of a second, half a second would
    // give 30 pushes, and the 31st call would end the force. A time of 0 ends it at the first call
    // without a push.
    let left = Math.round(time / PHYSICS_TIME_STEP)
    const push = () => {
      left -= 1
      if (left >= 0) return this.apply_force(x, y)
      // Removed before on_complete runs, so that destroying the physics from there doesn't
      // complete the same force again.
      this.force_handler_cache.delete(push)
      on_complete?.()
    }
    this.force_handler_cache.set(push, on_complete)
  }

  /** The actor's direction when its body has that angle. */
  convert_to_rotation_value(angle: number): number {
    // The picture's angle grows clockwise and the stage's direction counterclockwise, hence the
    // minus. A picture mirrored to face left starts from π: at an angle of π/4 its direction is
    // 3π/4.
    return normalize_angle((this.actor.is_rotation_flipped ? Math.PI : 0) - angle)
  }

  /** In degrees: 0 to the right, 90 up. */
  get_velocity_direction(): number {
    const { x, y } = this.get_linear_velocity()
    // Below the horizontal the result is negative, down to -180. A body at rest gives 0.
    return rad_to_deg(Math.atan2(y, x))
  }

  get_current_physics_body(): PhysicsBody {
    return this.physics_body
  }

  #recreateBody(): void {
    this.should_recreate_body = false
    this.physics_body.init(this.convert_pixi_to_physics_position(this.actor.sprite.position))
  }

  readonly #onFrame = () => {
    // The picture is brought up to date first, as update_body_state may rebuild the body at the
    // actor's position. Forces come last, so they reach a body that has just become movable.
    if (this.#isBodyOn()) this.#followBody()
    this.update_body_state()
    this.physics_body.on_tick()
    // A Map allows entries to be deleted or added during the loop. A force started from
    // on_complete gets its first push in this same pass.
    for (const push of this.force_handler_cache.keys()) push()
  }

  /** A picture without opaque points has no elastic body: it is moved like any other. */
  #isBodyOn(): boolean {
    return this.is_enabled() && this.physics_body.is_enabled()
  }

  #followBody(): void {
    const { actor, physics_body } = this
    const angle = physics_body.get_rotation()
    const { x, y } = physics_body.get_position()
    // Measured before the picture is turned, since afterwards the difference would be 0. From a
    // direction of 1, a body that has gone from 0.2 to 0.5 leaves 1 - 0.3 = 0.7.
    const turn = angle - actor.get_pixi_rotation()
    const position = this.convert_physics_to_pixi_position(x, y, angle)
    this.fork_set_pixi_rotation(angle)
    this.fork_set_pixi_position(position.x, position.y)
    // Not the body's direction: a picture that never turns has a direction all the same.
    if (turn) actor.set_rotation_value(normalize_angle(actor.get_rotation() - turn))
  }

  /** Stands in for the actor's own: while the user drags it, the joint alone moves it. */
  readonly #moveWithBody = (x: number, y: number) => {
    // With the body off there is no joint doing the work, so a dragged actor is then placed
    // directly.
    if (this.actor.is_dragging() && this.#isBodyOn()) return
    if (!areFinite(x, y)) return
    const position = this.convert_pixi_to_physics_position({ x, y })
    for (const body of this.bodies_cache) body.set_position(position)
    this.fork_set_pixi_position(x, y)
  }

  readonly #turnWithBody = (angle: number) => {
    if (!areFinite(angle)) return
    this.fork_set_pixi_rotation(angle)
    // The actor turns about its pivot, which may lie beside the middle of the picture.
    const position = this.convert_pixi_to_physics_position(this.actor.sprite.position)
    for (const body of this.bodies_cache) {
      body.set_rotation(angle)
      body.set_position(position)
    }
  }

  readonly #onChange = ({ texture, scale, pivot }: ActorChange) => {
    // Only these three alter the outline or the middle of the picture; for other changes the body
    // can stay.
    if (!texture && !scale && !pivot) return
    if (this.is_enabled()) this.#recreateBody()
    else this.should_recreate_body = true
  }

  readonly #onActorDestroy = () => this.destroy()

  readonly #onDragStart = (press: FederatedPointerEvent) => {
    // Without either flag the body is off, and the actor's ordinary dragging moves it.
    if (!this.collidable && !this.forceable) return
    this.#endDrag()
    const { actor, scene_world } = this
    const pointer = this.#pointerOf(press)
    const target = { x: pixels_to_metres(pointer.x), y: pixels_to_metres(pointer.y) }
    // The body itself chooses which Box2D body the pointer takes hold of, and on_end_drag tells it
    // when that is over.
    const bodyB = this.physics_body.get_dragged_body(target)
    // The joint pulls the held body towards the target like a damped spring. Its largest force
    // grows with the mass, so twice the mass gets twice the force and heavy actors keep up like
    // light ones.
    this.mouse_joint = scene_world.world.CreateJoint({
      type: b2JointType.e_mouseJoint,
      bodyA: scene_world.mouse_joint_dummy_body,
      bodyB,
      target,
      maxForce: DRAG_FORCE_PER_MASS * bodyB.GetMass(),
      stiffness: DRAG_STIFFNESS,
      damping: DRAG_DAMPING,
    })
    // Box2D doesn't simulate sleeping bodies, so one at rest has to be woken to follow the joint.
    bodyB.SetAwake(true)
    const { id, events } = actor
    const on_end = () => this.#endDrag()
    this.#drag = followPointer(press, { id, events, on_move: this.#onDragMove, on_end })
  }

  readonly #onDragMove = (event: FederatedPointerEvent) => {
    const pointer = this.#pointerOf(event)
    // Outside the view the joint keeps its last target, so the actor isn't pulled after the
    // pointer.
    if (!is_in_view_rect(pointer, this.scene_world.app.get_app_view_size())) return
    this.mouse_joint?.SetTarget({ x: pixels_to_metres(pointer.x), y: pixels_to_metres(pointer.y) })
  }

  #endDrag(): void {
    this.#drag?.stop()
    // Makes repeated calls harmless: on_end_drag is called only when there was a joint to remove.
    if (!this.mouse_joint) return
    this.scene_world.world.DestroyJoint(this.mouse_joint)
    this.mouse_joint = undefined
    this.physics_body.on_end_drag()
  }

  #pointerOf(event: FederatedPointerEvent): Point {
    const { x, y } = this.scene_world.app.pointer_position(event)
    // Turns the stage's y, which points up, into the downward y that the bodies and the joint use.
    return { x, y: 0 - y }
  }
}
