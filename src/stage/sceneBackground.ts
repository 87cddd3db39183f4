/*
 * Draws a scene's backdrop through BackgroundPicture and converts between two systems: callers
 * count from the rectangle's middle with y upwards, the picture from its corner with y downwards.
 * Setters for place, scale and angle store the value, pass the whole state on in #draw and then
 * raise a change event. A new texture, a changed mode or a resized view goes through #fitTexture
 * instead, which sets pivot, fit and position in that order and raises nothing. Flips, scale and
 * rotation are handed to the helpers of facing.ts together with the object itself.
 */
import { type Container, Texture } from 'pixi.js'

import { BackgroundPicture } from './backgroundPicture.ts'
import { setFlipped, setRotation, setScale } from './facing.ts'
import type { Point, Size } from './geometry.ts'
import type { StageApp } from './stageApp.ts'
import type { StageData } from './stageData.ts'
import type { StageEventPayload, StageEvents } from './stageEvents.ts'
import { StageError } from './stageResult.ts'
import { AdaptionMode, RotationType, StageNodeType } from './stageTypes.ts'

interface BackgroundOptions {
  id: string
  texture: Texture | undefined
  texture_id: string
  /** Raises an event of the scene itself. */
  emit_scene_event: (name: string, payload: unknown) => void
  app: StageApp
  data: StageData
  events: StageEvents
}

/**
 * The picture behind a scene: a rectangle around the view's middle that stays where it is, while
 * the picture in it is fitted, moved, turned and mirrored, and repeats.
 */
export class SceneBackground {
  readonly type = StageNodeType.Background
  readonly id: string
  readonly container: Container
  texture_id: string
  adaption: AdaptionMode | undefined
  adaptive_scale: Point = { x: 1, y: 1 }
  /** Where the picture's pivot lies in the rectangle at position (0, 0), and that pivot. */
  readonly transform_offset = { pivot: { x: 0, y: 0 }, position: { x: 0, y: 0 } }
  /**
   * Counted from the rectangle's corner with y downwards, so it isn't what get_position gives.
   */
  transform_position: Point = { x: 0, y: 0 }
  custom_pivot: Point = { x: 0, y: 0 }
  rotation_type: RotationType = RotationType.ALL
  /**
   * get_rotation and move_forward read this angle, while #draw uses #rotation.
   */
  rotation_value = 0
  is_horizontal_flipped = false
  is_vertical_flipped = false
  is_rotation_flipped = false
  readonly #options: BackgroundOptions
  readonly #picture = new BackgroundPicture()
  /** The fitted scale is part of it. */
  #scale: Point = { x: 1, y: 1 }
  #rotation = 0

  constructor(options: BackgroundOptions) {
    this.#options = options
    this.id = options.id
    this.texture_id = options.texture_id
    this.container = this.#picture.container
    this.container.label = options.id
    // Has to come before the fitting: no mode is set yet, so update_adaptive_scale leaves the
    // rectangle alone and only reads its middle.
    this.#setRectangle(options.app.get_app_view_size())
    this.#fitTexture(options.texture ?? Texture.EMPTY)
    options.events.add_listener('stage:resize', this.#onStageResize)
  }

  /**
   * The event carries the converted position: in an 800 by 600 rectangle, set_position(10, 20)
   * reports { x: 410, y: 280 }.
   */
  set_position(x: number, y: number): void {
    this.update_pixi_position(x, y)
    this.#emitChange({ position: this.transform_position })
  }

  set_position_x(x: number): void {
    this.set_position(x, this.get_position().y)
  }

  set_position_y(y: number): void {
    this.set_position(this.get_position().x, y)
  }

  /**
   * The angle is in radians, and y grows upwards: from (0, 0) with an angle of Math.PI / 2, a
   * distance of 10 leads to about (0, 10).
   */
  move_forward(distance: number): void {
    const { x, y } = this.get_position()
    const direction = this.get_rotation()
    this.set_position(x + Math.cos(direction) * distance, y + Math.sin(direction) * distance)
  }

  /**
   * Undoes update_pixi_position: (410, 280) with the middle at (400, 300) gives (10, 20) again.
   */
  get_position(): Point {
    const offset = this.transform_offset.position
    return { x: this.transform_position.x - offset.x, y: offset.y - this.transform_position.y }
  }

  set_scale(x: number, y = x): void {
    setScale(this, x, y)
  }

  /**
   * Gives sizes without the sign, so a scale of (-2, 2) is told as (2, 2).
   */
  get_scale(): Point {
    const { x, y } = this.get_pixi_scale()
    return { x: Math.abs(x), y: Math.abs(y) }
  }

  set_rotation(angle: number): void {
    setRotation(this, angle)
  }

  set_flipped(kind: string): void {
    setFlipped(this, kind)
  }

  set_rotation_type(type: RotationType): void {
    this.rotation_type = type
    // Sets the stored angle again, so that setRotation runs with the new type.
    this.set_rotation(this.rotation_value)
  }

  set_visible(visible: boolean): void {
    this.container.visible = visible
    this.#emitChange({ visible })
  }

  set_alpha(alpha: number): void {
    this.container.alpha = alpha
    this.#emitChange({ alpha })
  }

  get_rotation(): number {
    return this.rotation_value
  }

  get_rotation_type(): RotationType {
    return this.rotation_type
  }

  get_visible(): boolean {
    return this.container.visible
  }

  get_alpha(): number {
    return this.container.alpha
  }

  get_texture_id(): string {
    return this.texture_id
  }

  get_vertical_flipped(): boolean {
    return this.is_vertical_flipped
  }

  get_horizontal_flipped(): boolean {
    return this.is_horizontal_flipped
  }

  /** Another mode than those three leaves the present one in force. */
  set_texture(
    texture_id: string,
    options: { pivot?: Point; adaption?: AdaptionMode } = {},
  ): StageError | undefined {
    // Looked up before anything is stored, so an unknown id leaves picture, pivot and mode as they
    // were.
    const texture = this.#options.data.get_texture(texture_id)
    if (!texture) {
      return new StageError(`Cannot find texture ${texture_id}. Please load texture first`)
    }
    this.texture_id = texture_id
    // Copied, so a later change to the caller's object doesn't move the pivot. Without a new pivot
    // the earlier one stays.
    if (options.pivot) this.custom_pivot = { ...options.pivot }
    if (isAdaptionMode(options.adaption)) this.adaption = options.adaption
    this.#fitTexture(texture)
    return undefined
  }

  /** Without a mode the picture keeps its own size. */
  set_adaption_mode(mode?: AdaptionMode): void {
    if (mode === this.adaption || !this.#options.data.get_texture(this.texture_id)) return
    if (mode && !isAdaptionMode(mode)) return
    this.adaption = mode
    this.#fitTexture()
  }

  /** Fits the picture to the view, which also takes it back to its place, size and side. */
  update_adaptive_scale(): void {
    const view = this.#options.app.get_app_view_size()
    const { width, height } = this.#picture.texture
    const x = view.width / width
    const y = view.height / height
    // With a view of 800 by 600 and a texture of 400 by 200, x is 2 and y is 3. CONTAIN takes 2
    // and shows the whole picture at 800 by 400; STRETCH takes both; the remaining case takes 3,
    // which makes 1200 by 600 and overlaps the view at the sides.
    const fitting = this.adaption === AdaptionMode.CONTAIN ? Math.min(x, y) : Math.max(x, y)
    if (!this.adaption) this.adaptive_scale = { x: 1, y: 1 }
    else if (this.adaption === AdaptionMode.STRETCH) this.adaptive_scale = { x, y }
    else this.adaptive_scale = { x: fitting, y: fitting }
    if (this.adaption === AdaptionMode.CONTAIN) {
      // The rectangle shrinks to the fitted picture, otherwise its repeats would fill the rest of
      // the view.
      this.#setRectangle({ width: width * fitting, height: height * fitting })
    } else if (this.adaption) {
      this.#setRectangle(view)
    }
    // Both fields now hold the same object, so replace either one whole, as this class does, and
    // don't change it in place.
    this.#scale = this.adaptive_scale
    // Comes last because the position starts from the rectangle's middle, which #setRectangle may
    // just have moved.
    this.update_pixi_position()
  }

  update_pixi_position(x = 0, y = 0): void {
    const offset = this.transform_offset.position
    this.transform_position = { x: offset.x + x, y: offset.y - y }
    this.#draw()
  }

  set_pixi_rotation(angle: number): void {
    this.#rotation = angle
    this.#draw()
    this.#emitChange({ rotation: angle })
  }

  get_pixi_rotation(): number {
    return this.#rotation
  }

  set_pixi_scale(x: number, y: number): void {
    // Callers give a scale relative to the fitted size: 1.5 on a fit of 2 is stored, drawn and
    // reported as 3, and get_pixi_scale divides it back to 1.5.
    this.#scale = { x: x * this.adaptive_scale.x, y: y * this.adaptive_scale.y }
    this.#draw()
    this.#emitChange({ scale: this.#scale })
  }

  get_pixi_scale(): Point {
    const { x, y } = this.#scale
    return { x: x / this.adaptive_scale.x, y: y / this.adaptive_scale.y }
  }

  destroy(): void {
    // The same function that was added has to be given here, which is why #onStageResize is a
    // field and not a method.
    this.#options.events.remove_listener('stage:resize', this.#onStageResize)
    this.#picture.destroy()
  }

  #emitChange(change: Record<string, unknown>): void {
    this.#options.emit_scene_event('change', change)
  }

  readonly #onStageResize = ({ target_id, data }: StageEventPayload<Size>) => {
    // The event names the app it is about; a resize of another one is ignored.
    if (target_id !== this.#options.app.name || !data) return
    // Needed for a picture without a mode, whose rectangle update_adaptive_scale doesn't touch.
    this.#setRectangle(data)
    this.#fitTexture()
  }

  #fitTexture(texture = this.#picture.texture): void {
    const { width, height } = texture
    // The custom pivot counts from the texture's middle: (10, -5) on a texture of 400 by 200 gives
    // (210, 95).
    const pivot = { x: width / 2 + this.custom_pivot.x, y: height / 2 + this.custom_pivot.y }
    this.transform_offset.pivot = pivot
    this.#picture.setTexture(texture, pivot)
    this.update_adaptive_scale()
  }

  #setRectangle(size: Size): void {
    const { width, height } = size
    this.#picture.setSize(size)
    // Must change together with the size. The position already stored keeps its old origin until
    // update_pixi_position runs.
    this.transform_offset.position = { x: width / 2, y: height / 2 }
  }

  #draw(): void {
    this.#picture.draw({
      position: this.transform_position,
      scale: this.#scale,
      rotation: this.#rotation,
      isAtRest: this.#isAtRest(),
    })
  }

  /**
   * True only for a fitted picture that nobody has moved, scaled, turned or given a pivot. A
   * mirrored one still counts, because get_scale drops the sign.
   */
  #isAtRest(): boolean {
    const { x, y } = this.get_position()
    const scale = this.get_scale()
    const isFitted = !!this.adaption && scale.x === 1 && scale.y === 1
    return isFitted && !x && !y && !this.#rotation && !this.custom_pivot.x && !this.custom_pivot.y
  }
}

/**
 * Undefined fails this test, so set_texture without a mode keeps the present one.
 */
const isAdaptionMode = (mode: unknown): mode is AdaptionMode =>
  Object.values<unknown>(AdaptionMode).includes(mode)
