/*
 * Keeps the visual effects of one actor or scene background as Pixi filters indexed by slot, next
 * to the plain values that the getters return. A setter records its value and fetches the slot's
 * filter through get_effect_filter, which makes it on first use and rebuilds the sprite's filter
 * list. Displacement also needs an image map and a frame callback, and its map has to exist before
 * its filter. Switching effects off keeps the filter objects for reuse, while remove_effects drops
 * them with the map and also runs when the target is destroyed.
 */
import 'pixi.js/filters'
import { AsciiFilter } from 'pixi-filters/ascii'
import { PixelateFilter } from 'pixi-filters/pixelate'
import { TwistFilter } from 'pixi-filters/twist'
import { ColorMatrixFilter, type Container, DisplacementFilter, type Filter } from 'pixi.js'

import type { Actor } from '../actor/actor.ts'
import { clamp_range, deg_to_rad, type Point } from '../geometry.ts'
import { is_scene } from '../nodeOwners.ts'
import type { StageApp } from '../stageApp.ts'
import { StageError } from '../stageResult.ts'
import type { StageScene } from '../stageScene.ts'
import { CentredTwist } from './centredTwist.ts'
import { DisplacementMap } from './displacementMap.ts'
import { SoftFilter } from './softFilter.ts'

/** Effects are applied in this order, whichever was set first. */
const EffectSlot = {
  HUE: 0,
  BRIGHTNESS: 1,
  PIXELATE: 2,
  DISPLACEMENT: 3,
  TWIST: 4,
  SATURATION: 5,
  ASCII: 6,
} as const
type EffectSlot = (typeof EffectSlot)[keyof typeof EffectSlot]

/**
 * Object.values keeps the order in which the keys are written above, so walking this array gives
 * the order of application.
 */
const SLOTS = Object.values(EffectSlot)

/**
 * For pixelate and ascii, 0 can only mean "not set": their setters never store less than 1.
 */
const INITIAL_VALUES = {
  hue_degree: 0,
  brightness: 100,
  pixelate_size: 0,
  displacement_speed: 0,
  twist_angle: 0,
  saturation: 0,
  ascii_size: 0,
}

/** By slot. */
const VALUE_FIELDS = [
  'hue_degree',
  'brightness',
  'pixelate_size',
  'displacement_speed',
  'twist_angle',
  'saturation',
  'ascii_size',
] as const

/**
 * Weak keys, so an entry here doesn't by itself keep a destroyed actor or scene in memory.
 */
const made = new WeakMap<Actor | StageScene, EffectFilters>()

/** Gives a target the same ones each time. */
export function makeEffects(target: Actor | StageScene): EffectFilters | undefined {
  if (!target.app.is_webgl()) return undefined
  // Two instances for one target would overwrite each other's filter list on the same sprite,
  // hence the lookup before making one.
  const effects = made.get(target) ?? new EffectFilters(target.app, target)
  made.set(target, effects)
  return effects
}

/** The effects of an actor, or of a scene's background. Only WebGL can draw them. */
export class EffectFilters {
  readonly app: StageApp
  readonly target: Actor | StageScene
  readonly target_sprite: Container
  /** By slot. */
  effect_filter_list: (Filter | undefined)[] = []
  hue_degree = INITIAL_VALUES.hue_degree
  brightness = INITIAL_VALUES.brightness
  pixelate_size = INITIAL_VALUES.pixelate_size
  displacement_speed = INITIAL_VALUES.displacement_speed
  twist_angle = INITIAL_VALUES.twist_angle
  saturation = INITIAL_VALUES.saturation
  ascii_size = INITIAL_VALUES.ascii_size
  displacement_img = ''
  #map: DisplacementMap | undefined

  constructor(app: StageApp, target: Actor | StageScene) {
    this.app = app
    this.target = target
    this.target_sprite = is_scene(target) ? target.background.container : target.sprite
    target.add_listener('destroy', () => this.remove_effects())
  }

  /** Made when it is first asked for, and switched on. */
  get_effect_filter(slot: EffectSlot): Filter {
    let filter = this.effect_filter_list[slot]
    if (!filter) {
      filter = this.#makeFilter(slot)
      // Otherwise it would blur a stage that has several pixels a unit.
      filter.resolution = 'inherit'
      this.effect_filter_list[slot] = filter
      // Has to follow the assignment, because the rebuilt list is read from effect_filter_list.
      this.update_target_filter()
    }
    // A filter that disable_effects turned off is still in the sprite's list, so this flag alone
    // brings it back.
    filter.enabled = true
    return filter
  }

  /** A soft body's picture shows none of them, but has them when the body is hard again. */
  update_target_filter(): void {
    const filters = SLOTS.flatMap((slot) => {
      // A displacement filter is left out until its map has a picture ready; the map is given
      // update_target_filter as a callback so that the list can be built again.
      const isWaiting = slot === EffectSlot.DISPLACEMENT && !this.#map?.is_ready
      // flatMap drops the empty arrays, so slots without a filter leave no gaps. Filters that are
      // switched off do stay in the list.
      return (!isWaiting && this.effect_filter_list[slot]) || []
    })
    // A soft body's filter is looked for in first place only. If it is there, replacing the list
    // would remove the bending, so the effects go into its cache instead.
    const [present] = this.target_sprite.filters ?? []
    if (present instanceof SoftFilter) present.filters_cache = filters
    else this.target_sprite.filters = filters
  }

  is_color_matrix_filter(filter: Filter): filter is ColorMatrixFilter {
    return filter instanceof ColorMatrixFilter
  }

  is_pixelate_filter(filter: Filter): filter is PixelateFilter {
    return filter instanceof PixelateFilter
  }

  is_displacement_filter(filter: Filter): filter is DisplacementFilter {
    return filter instanceof DisplacementFilter
  }

  is_twist_filter(filter: Filter): filter is TwistFilter {
    return filter instanceof TwistFilter
  }

  is_ascii_filter(filter: Filter): filter is AsciiFilter {
    return filter instanceof AsciiFilter
  }

  /** Takes a texture's id or a picture's address. The present picture stays until that one is there. */
  update_displacement_sprite(image: string): void {
    const { parent } = this.target_sprite
    if (!parent) throw new Error('the target of a displacement has no parent')
    // Made once, with the parent the sprite has at that moment. Later images reuse the same map,
    // and with it the sprite that the existing filter refers to.
    this.#map ??= new DisplacementMap(this.app, parent, () => this.update_target_filter())
    this.displacement_img = image
    this.#map.show(image)
  }

  /** In degrees. */
  set_hue(degrees: number): void {
    this.hue_degree = degrees
    const filter = this.get_effect_filter(EffectSlot.HUE)
    // False replaces the matrix instead of multiplying it with the present one, so setting 30
    // twice gives 30 degrees and not 60.
    if (this.is_color_matrix_filter(filter)) filter.hue(degrees, false)
  }

  get_hue(): number {
    return this.hue_degree
  }

  /** From 0, black, to 200, white. */
  set_brightness(value: number): void {
    this.brightness = value
    // The offset added to red, green and blue: 100 gives 0 and changes nothing, 150 gives 0.5, and
    // 0 gives -1.
    const o = clamp_range(-1, 1, value / 100 - 1)
    const filter = this.get_effect_filter(EffectSlot.BRIGHTNESS)
    if (!this.is_color_matrix_filter(filter)) return
    // Four rows of five numbers, for red, green, blue and alpha. The fifth of each row is the
    // offset, and alpha gets none, so transparent parts stay transparent.
    filter.matrix = [1, 0, 0, 0, o, 0, 1, 0, 0, o, 0, 0, 1, 0, o, 0, 0, 0, 1, 0]
  }

  get_brightness(): number {
    return this.brightness
  }

  /** From -100, grey, to 100. */
  set_saturate(value: number): void {
    this.saturation = clamp_range(-100, 100, value)
    const filter = this.get_effect_filter(EffectSlot.SATURATION)
    if (this.is_color_matrix_filter(filter)) filter.saturate(this.saturation / 100, false)
  }

  get_saturate(): number {
    return this.saturation
  }

  set_pixelate(size: number): void {
    this.pixelate_size = this.#limitCell(size)
    const filter = this.get_effect_filter(EffectSlot.PIXELATE)
    if (this.is_pixelate_filter(filter)) filter.size = this.pixelate_size
  }

  get_pixelate(): number {
    return this.pixelate_size
  }

  /** Colours of the image shift what they cover. It moves on by the speed, 0 to 100, at each frame. */
  set_displacement(speed: number, image: string): StageError | undefined {
    try {
      // The image comes first, because making the filter throws while there is no map. If either
      // step throws, the old speed stays.
      this.update_displacement_sprite(image)
      this.get_effect_filter(EffectSlot.DISPLACEMENT)
    } catch {
      return new StageError('Init displacement filter failed.')
    }
    this.displacement_speed = clamp_range(0, 100, speed)
    return undefined
  }

  get_displacement(): number {
    return this.displacement_speed
  }

  /** From 0 to 100. */
  set_twist(value: number): void {
    this.twist_angle = clamp_range(0, 100, value)
    const filter = this.get_effect_filter(EffectSlot.TWIST)
    if (!this.is_twist_filter(filter)) return
    // The value is worth ten degrees a unit, so 100 turns the centre by 1000 degrees, almost three
    // full turns.
    filter.angle = deg_to_rad(10 * this.twist_angle)
    const { width, height } = this.target_sprite
    // Half the diagonal, which reaches the corners. A picture of 30 by 40 gets a radius of 25 and
    // a padding of 25 - 15 = 10.
    filter.radius = Math.hypot(width, height) / 2
    // The corners turn past the sides.
    filter.padding = Math.ceil(filter.radius - Math.min(width, height) / 2)
  }

  get_twist(): number {
    return this.twist_angle
  }

  /** Draws the picture with characters of that size. */
  set_ascii(size: number): void {
    this.ascii_size = this.#limitCell(size)
    const filter = this.get_effect_filter(EffectSlot.ASCII)
    if (this.is_ascii_filter(filter)) filter.size = this.ascii_size
  }

  get_ascii(): number {
    return this.ascii_size
  }

  /**
   * Changes only the stored value. The filter keeps its old parameters until a setter writes new
   * ones.
   */
  reset_default_value(slot: EffectSlot): void {
    const field = VALUE_FIELDS[slot]
    this[field] = INITIAL_VALUES[field]
  }

  /** Each stays off until it is set again. */
  disable_effects(): void {
    this.effect_filter_list.forEach((filter, slot) => {
      if (!filter) return
      filter.enabled = false
      this.reset_default_value(slot as EffectSlot)
    })
  }

  remove_effects(): void {
    for (const slot of SLOTS) this.reset_default_value(slot)
    this.effect_filter_list = []
    // Takes the filters off the sprite before the map's sprite, which the displacement filter
    // reads from, is destroyed.
    this.update_target_filter()
    // Works because the callback is a field holding one function; a new arrow function here would
    // not match the one that was added.
    this.app.remove_frame_callback(this.#drift)
    this.#map?.sprite.destroy()
    this.#map = undefined
  }

  /** Copies those that are on. */
  clone_to(actor: Actor): void {
    // Returns early so that an actor isn't given effects of its own when there is nothing to copy.
    if (!this.effect_filter_list.some((filter) => filter?.enabled)) return
    const result = actor.get_effects()
    if (result.is_error(result.value)) return
    const copy = result.value
    const isOn = (slot: EffectSlot) => this.effect_filter_list[slot]?.enabled
    // Going through the setters gives the copy its own filters, with cell sizes and twist radius
    // measured on its own picture.
    if (isOn(EffectSlot.HUE)) copy.set_hue(this.hue_degree)
    if (isOn(EffectSlot.BRIGHTNESS)) copy.set_brightness(this.brightness)
    if (isOn(EffectSlot.PIXELATE)) copy.set_pixelate(this.pixelate_size)
    if (isOn(EffectSlot.DISPLACEMENT)) {
      copy.set_displacement(this.displacement_speed, this.displacement_img)
    }
    if (isOn(EffectSlot.TWIST)) copy.set_twist(this.twist_angle)
    if (isOn(EffectSlot.SATURATION)) copy.set_saturate(this.saturation)
    if (isOn(EffectSlot.ASCII)) copy.set_ascii(this.ascii_size)
  }

  #makeFilter(slot: EffectSlot): Filter {
    switch (slot) {
      case EffectSlot.HUE:
      case EffectSlot.BRIGHTNESS:
      case EffectSlot.SATURATION:
        // Hue, brightness and saturation each get a separate filter, since each setter overwrites
        // the whole matrix.
        return new ColorMatrixFilter()
      case EffectSlot.PIXELATE:
        return new PixelateFilter()
      case EffectSlot.DISPLACEMENT:
        if (!this.#map) throw new Error('Displacement sprite should be init first.')
        this.app.add_frame_callback(this.#drift)
        // The filter shifts the picture by up to 10 units, also beyond the picture's own box.
        return new DisplacementFilter({ sprite: this.#map.sprite, padding: 10 })
      case EffectSlot.TWIST:
        return new CentredTwist(this.target_sprite, this.#findPosition)
      case EffectSlot.ASCII:
        return new AsciiFilter()
    }
  }

  /** At most as large as the smaller side of what is shown. */
  #limitCell(size: number): number {
    const { width, height } = this.target_sprite
    // The inner maximum keeps the range valid for an empty picture. On a picture of 40 by 30, a
    // size of 50 becomes 30 and 0 becomes 1.
    return clamp_range(1, Math.max(1, Math.min(width, height)), size)
  }

  readonly #findPosition = (): Point => {
    const it = is_scene(this.target) ? this.target.background : this.target
    const { x, y } = it.get_position()
    // Stage positions have y up and the renderer has y down. Subtracting from 0 avoids a negative
    // zero.
    return { x, y: 0 - y }
  }

  readonly #drift = () => {
    const filter = this.effect_filter_list[EffectSlot.DISPLACEMENT]
    // The callback stays registered while the effect is off, so it has to check the flag itself.
    if (filter?.enabled) this.#map?.drift(this.displacement_speed)
  }
}
