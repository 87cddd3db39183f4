import { type FederatedPointerEvent, Sprite, type Texture } from 'pixi.js'

import { deepCopy } from '#base/deepValues.ts'

import type { EffectFilters } from '../effects/effectFilters.ts'
import { setFlipped, setRotation, setScale } from '../facing.ts'
import { clamp_range, type BoundsVertices, type Point } from '../geometry.ts'
import { LocalEvents } from '../localEvents.ts'
import { setOwner } from '../nodeOwners.ts'
import type { StageApp } from '../stageApp.ts'
import type { StageData } from '../stageData.ts'
import type { StageEvents } from '../stageEvents.ts'
import { effectsOf } from '../stageMakers.ts'
import { type StageError, StageResult } from '../stageResult.ts'
import type { StageScene } from '../stageScene.ts'
import { type EdgeRelation, RotationType, StageNodeType } from '../stageTypes.ts'
import {
  checkBumpedOther,
  coversPicture,
  coversPoint,
  hasLeftStage,
  isTiny,
} from './actorCollision.ts'
import { bumpedColor, regionOf, type StageRegion } from './actorColours.ts'
import { bounceIfCollisionWithEdge, checkRelationWithEdge } from './actorEdges.ts'
import { type DragData, listenToPointer, stopDrag } from './actorInput.ts'
import {
  mapLocalPointToPivot,
  moveForward,
  resetPivot,
  setPivotByStagePoint,
} from './actorMotion.ts'
import { type RotateAround, rotateAroundActor } from './actorOrbit.ts'
import { boxOf, get_actor_center } from './actorPlacement.ts'
import {
  type ActorStyle,
  addStyle,
  removeStyle,
  setCurrentStyle,
  updatePivotOfStyle,
  updateTextureOfStyle,
} from './actorStyles.ts'
import { ActorWrapper } from './actorWrapper.ts'
import { Brush } from './brush.ts'
import { PixelDetector } from './pixelDetector.ts'

interface ActorOptions {
  actor_id: string
  parent_scene: StageScene
  app: StageApp
  data: StageData
  events: StageEvents
}

/**
 * What the actor's own "change" event tells, one group at a time. Points are the live ones, in
 * the renderer's coordinates: a listener that keeps one copies it.
 */
export interface ActorChange {
  position?: Point
  texture?: Texture
  width?: number
  height?: number
  scale?: Point
  alpha?: number
  visible?: boolean
  rotation?: number
  pivot?: Point
}

let cloneCount = 0

/**
 * A character of a scene. Names with "pixi" take and give the renderer's coordinates, with y down
 * and clockwise angles; all others those of the stage, with y up.
 */
export class Actor extends LocalEvents {
  readonly type = StageNodeType.Actor
  readonly id: string
  readonly name: string
  readonly parent_scene: StageScene
  readonly app: StageApp
  readonly data: StageData
  readonly events: StageEvents
  readonly sprite = new Sprite({ anchor: 0.5, eventMode: 'static' })
  readonly wrapper: ActorWrapper
  readonly brush: Brush
  readonly pixel_detector: PixelDetector
  rotation_type: RotationType = RotationType.ALL
  rotation_value = 0
  is_vertical_flipped = false
  is_horizontal_flipped = false
  /** Mirrored because it faces left. */
  is_rotation_flipped = false
  styles = new Map<string, ActorStyle>()
  /** The entry of `styles` that is worn. */
  current_style: ActorStyle | undefined
  is_clone = false
  prototype_actor_id: string | undefined
  min_points_for_collision = 5
  is_draggable = true
  has_drag_protection = false
  drag_data: DragData | undefined
  group: string | undefined
  current_rotate_around_actor: RotateAround | undefined

  constructor({ actor_id, parent_scene, app, data, events }: ActorOptions) {
    super()
    this.id = actor_id
    this.name = actor_id
    this.parent_scene = parent_scene
    this.app = app
    this.data = data
    this.events = events
    this.sprite.label = actor_id
    setOwner(this.sprite, this)
    this.wrapper = new ActorWrapper(this)
    parent_scene.get_actor_container().addChild(this.wrapper.container)
    this.brush = new Brush(this)
    this.pixel_detector = new PixelDetector(this)
    // Presses fall through transparent pixels.
    this.sprite.hitArea = { contains: (x, y) => coversPicture(this, x, y) }
    listenToPointer(this)
  }

  override emit_event(name: string, payload?: unknown): void {
    const orbit = this.current_rotate_around_actor
    if (orbit && !orbit.is_rotating && name === 'change' && (payload as ActorChange).position) {
      this.current_rotate_around_actor = undefined
    }
    super.emit_event(name, payload)
  }

  /** Tells its bubble, a brush target and running tweens first. */
  destroy(): void {
    this.emit_event('destroy')
    stopDrag(this)
    this.wrapper.container.destroy({ children: true })
    this.data.clear_actor_cache(this.id)
  }

  /** The clone stands on top, with its pen up. */
  clone(id = `cloned_${(cloneCount += 1)}`): Actor {
    const { parent_scene, app, data, events } = this
    const clone = new Actor({ actor_id: id, parent_scene, app, data, events })
    copyState(this, clone)
    this.app.makers.effects?.(this)?.clone_to(clone)
    clone.is_clone = true
    clone.prototype_actor_id = this.id
    return clone
  }

  set_pixi_texture(texture: Texture): void {
    this.sprite.texture = texture
    const { width, height } = this.sprite
    this.emit_event('change', { texture, width, height })
  }

  add_style(style: ActorStyle): void {
    addStyle(this, style)
  }

  get_style(style_id: string): ActorStyle | undefined {
    return deepCopy(this.styles.get(style_id))
  }

  set_current_style(style_id: string): StageError | undefined {
    return setCurrentStyle(this, style_id)
  }

  update_texture_of_style(style_id: string, texture_id: string): StageError | undefined {
    return updateTextureOfStyle(this, style_id, texture_id)
  }

  update_pivot_of_style(style_id: string, pivot: Point): StageError | undefined {
    return updatePivotOfStyle(this, style_id, pivot)
  }

  get_current_style(): ActorStyle | undefined {
    return deepCopy(this.current_style)
  }

  get_style_ids(): string[] {
    return [...this.styles.keys()]
  }

  remove_style(style_id: string): void {
    removeStyle(this, style_id)
  }

  /** An index beyond the ends counts as the nearest. */
  set_z_index(index: number): void {
    const container = this.parent_scene.get_actor_container()
    const place = clamp_range(0, container.children.length - 1, Math.floor(index))
    if (Number.isNaN(place) || place === this.get_z_index()) return
    container.setChildIndex(this.wrapper.container, place)
  }

  set_position_x(x: number): void {
    this.set_pixi_position(x, this.sprite.y)
  }

  set_position_y(y: number): void {
    this.set_pixi_position(this.sprite.x, 0 - y)
  }

  set_position(x: number, y: number): void {
    // Not -y: programs print the 0 that comes back, and would print -0.
    this.set_pixi_position(x, 0 - y)
  }

  set_pixi_position(x: number, y: number): void {
    const { position } = this.sprite
    position.set(x, y)
    this.emit_event('change', { position })
  }

  move_forward(distance: number): void {
    moveForward(this, distance)
  }

  set_pixi_scale(x: number, y: number): void {
    const { sprite } = this
    sprite.scale.set(x, y)
    this.emit_event('change', { width: sprite.width, height: sprite.height, scale: sprite.scale })
  }

  set_scale(x: number, y = x): void {
    setScale(this, x, y)
  }

  set_alpha(alpha: number): void {
    this.sprite.alpha = alpha
    this.emit_event('change', { alpha })
  }

  set_visible(visible: boolean): void {
    this.sprite.visible = visible
    this.emit_event('change', { visible })
  }

  set_pixi_rotation(rotation: number): void {
    this.sprite.rotation = rotation
    this.emit_event('change', { rotation })
  }

  /** The direction alone: nothing that is shown changes. */
  set_rotation_value(direction: number): void {
    this.rotation_value = direction
  }

  set_rotation(direction: number): void {
    setRotation(this, direction)
  }

  set_rotation_type(type: RotationType): void {
    this.rotation_type = type
    this.set_rotation(this.rotation_value)
  }

  set_flipped(kind: string): void {
    setFlipped(this, kind)
  }

  set_cursor(cursor: string): void {
    this.sprite.cursor = cursor
  }

  set_group(group: string): void {
    this.group = group
  }

  clear_group(): void {
    this.group = undefined
  }

  set_pivot_by_stage_point(x: number, y: number): void {
    setPivotByStagePoint(this, x, y)
  }

  reset_pivot(): void {
    resetPivot(this)
  }

  map_local_point_to_pivot(point: Point, pivot: Point): Point {
    return mapLocalPointToPivot(this, point, pivot)
  }

  set_pixi_pivot(x: number, y = x): void {
    const { pivot } = this.sprite
    pivot.set(x, y)
    this.emit_event('change', { pivot })
  }

  get_position(): Point {
    return { x: this.sprite.x, y: 0 - this.sprite.y }
  }

  get_center_position(): Point {
    const { x, y } = get_actor_center(this, this.sprite.position)
    return { x, y: 0 - y }
  }

  get_width(): number {
    return this.sprite.width
  }

  get_height(): number {
    return this.sprite.height
  }

  get_scale(): Point {
    const { x, y } = this.sprite.scale
    return { x: Math.abs(x), y: Math.abs(y) }
  }

  /** Below 0 where the picture is mirrored. */
  get_pixi_scale(): Point {
    const { x, y } = this.sprite.scale
    return { x, y }
  }

  get_alpha(): number {
    return this.sprite.alpha
  }

  get_visible(): boolean {
    return this.sprite.visible
  }

  get_rotation(): number {
    return this.rotation_value
  }

  get_rotation_type(): RotationType {
    return this.rotation_type
  }

  get_pixi_rotation(): number {
    return this.sprite.rotation
  }

  get_vertical_flipped(): boolean {
    return this.is_vertical_flipped
  }

  get_horizontal_flipped(): boolean {
    return this.is_horizontal_flipped
  }

  get_pivot(): Point {
    const { x, y } = this.sprite.pivot
    return { x, y }
  }

  get_group(): string | undefined {
    return this.group
  }

  get_z_index(): number {
    return this.parent_scene.get_actor_container().getChildIndex(this.wrapper.container)
  }

  get_parent_scene(): StageScene {
    return this.parent_scene
  }

  get_brush(): Brush {
    return this.brush
  }

  get_is_clone(): boolean {
    return this.is_clone
  }

  get_prototype_actor_id(): string | undefined {
    return this.prototype_actor_id
  }

  get_effects(): StageResult<EffectFilters> {
    return effectsOf(this)
  }

  set_draggable(is_draggable: boolean): void {
    this.is_draggable = is_draggable
  }

  get_draggable(): boolean {
    return this.is_draggable
  }

  is_dragging(): boolean {
    return this.drag_data !== undefined
  }

  /** Keeps the picture's middle inside the view while it is dragged. */
  set_drag_protection(has_drag_protection: boolean): void {
    this.has_drag_protection = has_drag_protection
  }

  check_bumped(actor_id: string): StageResult<boolean> {
    const other = this.data.get_internal_actor(actor_id)
    return other
      ? StageResult.success(this.check_bumped_other(other))
      : StageResult.error(`Cannot find actor ${actor_id}`)
  }

  hit_test(x: number, y: number): boolean {
    return this.is_touching({ x, y: 0 - y })
  }

  get_bounds_LTRB(): { left: number; top: number; right: number; bottom: number } {
    const { min_x, max_x, min_y, max_y } = this.get_vertices()
    return { left: min_x, top: 0 - min_y, right: max_x, bottom: 0 - max_y }
  }

  check_bumped_other(other: Actor): boolean {
    return checkBumpedOther(this, other)
  }

  check_bumped_color(colour: unknown): StageResult<boolean> {
    return StageResult.success(this.bumped_color(colour))
  }

  bumped_color(colour: unknown): boolean {
    return bumpedColor(this, colour)
  }

  get_bounds_in_stage(): StageRegion {
    return regionOf(this)
  }

  /** Edge 0 or none stands for any. */
  check_relation_with_edge(relation: EdgeRelation, edge?: number): boolean {
    return checkRelationWithEdge(this, relation, edge)
  }

  bounce_if_collision_with_edge(): void {
    bounceIfCollisionWithEdge(this)
  }

  get_id(): string {
    return this.id
  }

  emit_mouse_event(event: FederatedPointerEvent, name: string): void {
    const position = this.app.pointer_position(event)
    const { pointerId } = event
    this.events.fire(name, { target_id: this.id, data: { position, pointerId } })
  }

  is_touching({ x, y }: Point): boolean {
    return coversPoint(this, x, y)
  }

  get_vertices(): BoundsVertices {
    return boxOf(this)
  }

  has_left_stage(): boolean {
    return hasLeftStage(this)
  }

  is_tiny_sprite(): boolean {
    return isTiny(this)
  }

  rotate_around_actor(actor_id: string, angle: number): StageError | undefined {
    return rotateAroundActor(this, actor_id, angle)
  }
}

function copyState(from: Actor, to: Actor): void {
  for (const style of from.styles.values()) addStyle(to, style)
  to.current_style = from.current_style && to.styles.get(from.current_style.style_id)
  to.sprite.texture = from.sprite.texture
  to.sprite.position.copyFrom(from.sprite.position)
  to.sprite.scale.copyFrom(from.sprite.scale)
  to.sprite.pivot.copyFrom(from.sprite.pivot)
  to.sprite.alpha = from.sprite.alpha
  to.sprite.visible = from.sprite.visible
  to.sprite.rotation = from.sprite.rotation
  to.rotation_type = from.rotation_type
  to.rotation_value = from.rotation_value
  to.is_draggable = from.is_draggable
  to.has_drag_protection = from.has_drag_protection
  to.is_vertical_flipped = from.is_vertical_flipped
  to.is_horizontal_flipped = from.is_horizontal_flipped
  to.is_rotation_flipped = from.is_rotation_flipped
  to.group = from.group
}
