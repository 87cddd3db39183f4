import { Actors } from './actors.ts'
import type { FrameCallback } from './frameCallbacks.ts'
import { clamp_range, type Point, type Size } from './geometry.ts'
import { OffscreenTarget } from './offscreenTarget.ts'
import type { Physics } from './physics/physics.ts'
import { Scenes } from './scenes.ts'
import type { ScreenshotOptions } from './screenshot.ts'
import { StageAnimation } from './stageAnimation.ts'
import { StageApp, type StageInitOptions } from './stageApp.ts'
import { StageData } from './stageData.ts'
import { stageEvents } from './stageEvents.ts'
import type { StageMakers } from './stageMakers.ts'
import { StageTextures } from './textures/stageTextures.ts'

/** One canvas with its scenes, actors, textures and animation. */
export class Stage {
  /** Shared by all stages of the page. */
  readonly events = stageEvents
  readonly app = new StageApp(this.events)
  readonly data = new StageData(this.app)
  readonly textures = new StageTextures(this.data)
  readonly scenes = new Scenes(this.app, this.data, this.events)
  readonly actors = new Actors(this.app, this.data, this.events)
  readonly stage_animation = new StageAnimation(this.data)
  /** Nothing on the phone. */
  readonly physics: Physics | undefined

  constructor(makers: StageMakers = {}) {
    this.app.makers = makers
    this.physics = makers.physics?.(this.app, this.data)
  }

  /** Everything else has to wait for it, unless the host has brought the renderer along. */
  async init(options: StageInitOptions): Promise<void> {
    await this.app.init(options)
  }

  /** Draws at once while the stage is stopped. */
  render(): void {
    this.app.render()
  }

  start_rendering(): void {
    this.app.get_app().ticker.start()
  }

  stop_rendering(): void {
    this.app.get_app().ticker.stop()
  }

  get_view(): HTMLCanvasElement {
    return this.app.get_app().canvas
  }

  /** In stage units. */
  get_view_size(): Size {
    return this.app.get_app_view_size()
  }

  async get_screenshot(options?: ScreenshotOptions): Promise<string> {
    return this.app.get_screenshot(options)
  }

  /** Red, green, blue and alpha of each pixel, rows from the top, of a fresh drawing. */
  extract_pixels(x: number, y: number, width: number, height: number): Uint8ClampedArray {
    const frame = this.app.is_webgl()
      ? this.get_render_texture_frame(x, y, width, height)
      : { x, y, width, height }
    return this.#draw((target) => target.pixels(frame))
  }

  extract_canvas(x: number, y: number, width: number, height: number): HTMLCanvasElement {
    const frame = this.get_render_texture_frame(x, y, width, height)
    return this.#draw((target) => target.canvas(frame))
  }

  /** The part of the rectangle that lies on the canvas, at least one pixel. */
  get_render_texture_frame(x: number, y: number, width: number, height: number): Point & Size {
    const canvas = this.get_view()
    const left = clamp_range(0, canvas.width - 1, x)
    const top = clamp_range(0, canvas.height - 1, y)
    return {
      x: left,
      y: top,
      width: clamp_range(1, canvas.width - left, width),
      height: clamp_range(1, canvas.height - top, height),
    }
  }

  resize(width: number, height: number): void {
    this.app.resize(width, height)
  }

  /** Takes red, green and blue as one number, such as 0xff8800. */
  set_background_color(color: number): void {
    const { background } = this.app.get_app().renderer
    const { alpha } = background
    background.color = color
    // A colour brings its own opacity.
    background.alpha = alpha
  }

  set_background_alpha(alpha: number): void {
    this.app.get_app().renderer.background.alpha = alpha
  }

  /** Runs before each frame while the stage renders; takes the time since the last, 1 at 60 a second. */
  add_rendering_update_listener(callback: FrameCallback): void {
    this.app.add_frame_callback(callback)
  }

  remove_rendering_update_listener(callback: FrameCallback): void {
    this.app.remove_frame_callback(callback)
  }

  /** Textures stay: other stages may show them. A stage that is still starting ends then. */
  destroy(): void {
    if (this.app.is_ready()) this.scenes.destroy_all_scenes()
    this.physics?.destroy()
    this.data.clear_all_actors_cache()
    this.data.clear_all_sprite_sheet_cache()
    this.app.destroy()
  }

  #draw<Result>(read: (target: OffscreenTarget) => Result): Result {
    const canvas = this.get_view()
    const { width, height } = this.get_view_size()
    const target = new OffscreenTarget(this.app)
    target.draw({ x: -width / 2, y: -height / 2 }, canvas, this.app.get_app_view_resolution())
    const result = read(target)
    target.destroy()
    return result
  }
}
