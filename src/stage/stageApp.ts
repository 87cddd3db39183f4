import 'pixi.js/events'
import Hammer from 'hammerjs'
import {
  Application,
  type ApplicationOptions,
  Container,
  type EventBoundary,
  type FederatedPointerEvent,
  Rectangle,
  RendererType,
  Ticker,
} from 'pixi.js'

import { ClickTimer } from './clickTimer.ts'
import { type FrameCallback, FrameCallbacks } from './frameCallbacks.ts'
import { is_in_view_rect, type Point, type Size } from './geometry.ts'
import { OffscreenTarget } from './offscreenTarget.ts'
import { pictureOf, type ScreenshotOptions } from './screenshot.ts'
import type { StageEvents } from './stageEvents.ts'
import type { StageMakers } from './stageMakers.ts'
import { StageError } from './stageResult.ts'

interface StageRendererOptions extends Partial<ApplicationOptions> {
  width: number
  height: number
  view: HTMLCanvasElement
  /** The 2-D canvas, even where the browser has WebGL. */
  forceCanvas?: boolean
}

export interface StageInitOptions {
  renderer: StageRendererOptions
  /** The stage's name: the `target_id` of its events. */
  id?: string
  /** A second finger ends every drag. */
  cancel_multi_touch?: boolean
  /** Every stage error of the page goes to the console from now on. */
  development?: boolean
}

/** What the renderer calls these events, and what the stage does. */
const POINTER_EVENTS = [
  ['mousedown', 'stage:mousedown'],
  ['globalmousemove', 'stage:mousemove'],
  ['mouseup', 'stage:mouseup'],
  ['mouseupoutside', 'stage:mouseupoutside'],
  ['touchstart', 'stage:touchstart'],
  ['globaltouchmove', 'stage:touchmove'],
  ['touchend', 'stage:touchend'],
  ['touchendoutside', 'stage:touchendoutside'],
  ['rightclick', 'stage:rightclick'],
] as const

const TOUCHES = ['touchstart', 'touchmove', 'touchend'] as const

/** The renderer of one stage, its frames, and the pointer anywhere on its canvas. */
export class StageApp {
  readonly events: StageEvents
  makers: StageMakers = {}
  name = 'stage'
  cancel_multi_touch = false
  readonly #clicks = new ClickTimer()
  readonly #frames = new FrameCallbacks()
  #starting: Application | undefined
  #app: Application | undefined
  #sceneContainer: Container | undefined
  #swipes: HammerManager | undefined
  #regions: OffscreenTarget | undefined

  constructor(events: StageEvents) {
    this.events = events
  }

  async init({
    renderer,
    id,
    cancel_multi_touch = false,
    development,
  }: StageInitOptions): Promise<void> {
    if (this.#starting) {
      console.warn('Application cannot be reinitialized.')
      return
    }
    if (development) StageError.set_log_enabled(true)
    const app = new Application()
    this.#starting = app
    const { view, forceCanvas, ...options } = renderer
    const settings: Partial<ApplicationOptions> = {
      ...options,
      canvas: view,
      preference: forceCanvas ? 'canvas' : 'webgl',
      // A canvas that starts opaque can't become transparent later.
      backgroundAlpha: 0,
      autoStart: false,
      // The renderer's extras would add buttons for screen readers to the page of a phone.
      skipExtensionImports: true,
    }
    if (this.makers.renderer) this.makers.renderer(app, settings)
    else await app.init(settings)
    // The renderer's housekeeping would wake the page at every frame, with the stage at rest, too.
    Ticker.system.autoStart = false
    Ticker.system.stop()
    if (this.#starting !== app) {
      app.destroy({ removeView: true }, { children: true })
      return
    }
    // All stages of the page share a shader that fits the first one: with a 2-D canvas it takes 16.
    app.renderer.limits.maxBatchableTextures = 16
    app.renderer.background.alpha = options.backgroundAlpha ?? 1
    this.name = id || 'stage'
    this.cancel_multi_touch = cancel_multi_touch
    this.#app = app
    this.#sceneContainer = new Container({ label: 'scenes', eventMode: 'static' })
    app.stage.label = this.name
    app.stage.eventMode = 'static'
    app.stage.addChild(this.#sceneContainer)
    this.#adaptToSize()
    this.#takeOverFrames(app)
    this.#listen(app)
  }

  is_ready(): boolean {
    return this.#app !== undefined
  }

  get_app(): Application {
    if (!this.#app) throw new Error('Application needs init before using.')
    return this.#app
  }

  /** In stage units. */
  get_app_view_size(): Size {
    const { width, height } = this.get_app().screen
    return { width, height }
  }

  /** Pixels of the canvas for each stage unit. */
  get_app_view_resolution(): number {
    return this.get_app().renderer.resolution
  }

  get_scene_container(): Container {
    if (!this.#sceneContainer) throw new Error('Scene container needs init before using.')
    return this.#sceneContainer
  }

  /** Draws at once while the stage is stopped; a running one draws with the next frame. */
  render(): void {
    const app = this.get_app()
    if (!app.ticker.started) app.render()
  }

  get_renderer_type(): RendererType {
    return this.get_app().renderer.type
  }

  is_webgl(): boolean {
    return this.get_renderer_type() === RendererType.WEBGL
  }

  get_interaction_manager(): EventBoundary {
    return this.get_app().renderer.events.rootBoundary
  }

  get_extract_module(): Application['renderer']['extract'] {
    return this.get_app().renderer.extract
  }

  add_frame_callback(callback: FrameCallback): void {
    this.#frames.add(callback)
  }

  remove_frame_callback(callback: FrameCallback): void {
    this.#frames.remove(callback)
  }

  // oxlint-disable-next-line typescript/require-await -- what can't be read rejects
  async screenshot(options?: ScreenshotOptions): Promise<string> {
    return pictureOf(this.get_app().canvas, options)
  }

  /** Of a frame drawn right before. */
  async get_screenshot(options?: ScreenshotOptions): Promise<string> {
    this.get_app().render()
    return this.screenshot(options)
  }

  /** Pixels of a part of the view, without what it costs to make a new drawing surface. */
  read_region(region: Point & Size, size: Size, pixelsPerUnit: number): Uint8ClampedArray {
    this.#regions ??= new OffscreenTarget(this)
    this.#regions.draw(region, size, pixelsPerUnit)
    return this.#regions.pixels({ x: 0, y: 0, ...size })
  }

  resize(width: number, height: number): void {
    this.get_app().renderer.resize(width, height)
    this.#adaptToSize()
    this.events.fire('stage:resize', { target_id: this.name, data: { width, height } })
  }

  destroy(): void {
    const app = this.#app
    this.#starting = undefined
    this.#app = undefined
    this.#sceneContainer = undefined
    this.#frames.clear()
    this.#swipes?.destroy()
    this.#swipes = undefined
    this.#regions?.destroy()
    this.#regions = undefined
    if (!app) return
    app.canvas.removeEventListener('pointercancel', this.#onPointerCancel)
    app.canvas.removeEventListener('contextrestored', this.#onRestart)
    for (const type of TOUCHES) app.canvas.removeEventListener(type, this.#onTouch)
    app.destroy({ removeView: true }, { children: true })
  }

  emit_mouse_event(event: FederatedPointerEvent, name: string): void {
    const position = this.pointer_position(event)
    const payload = { target_id: this.name, data: { position, pointerId: event.pointerId } }
    const isClick = this.#clicks.follow(event, name)
    // The renderer tells of moves all over the page, where pointers may be busy with something else.
    const isInView = is_in_view_rect(position, this.get_app_view_size())
    if (name.endsWith('move') && !isInView && !this.#clicks.is_pressed_by(event)) return
    if (isClick) this.events.fire('stage:click', payload)
    this.events.fire(name, payload)
  }

  /** In stage units, y up. */
  pointer_position({ global }: FederatedPointerEvent): Point {
    const { width, height } = this.get_app_view_size()
    return { x: global.x - width / 2, y: height / 2 - global.y }
  }

  /** A new size also forgets how the canvas draws. */
  #adaptToSize(): void {
    const { stage, canvas } = this.get_app()
    const { width, height } = this.get_app_view_size()
    stage.pivot.set(-width / 2, -height / 2)
    stage.hitArea = new Rectangle(-width / 2, -height / 2, width, height)
    const context = canvas.getContext('2d')
    // Many pictures are larger than they show: without this their lines break.
    if (context) context.imageSmoothingQuality = 'medium'
  }

  /** All callbacks of a frame run before it is drawn, and none of them ends the loop. */
  #takeOverFrames(app: Application): void {
    const draw = () => app.render()
    // oxlint-disable-next-line typescript/unbound-method -- the ticker keeps the object beside it
    app.ticker.remove(app.render, app)
    app.ticker.add(({ deltaTime }) => {
      this.#frames.run(deltaTime)
      if (this.#app === app) this.#frames.attempt(draw, deltaTime)
    })
  }

  #listen({ stage, canvas }: Application): void {
    for (const [type, name] of POINTER_EVENTS) {
      stage.on(type, (event: FederatedPointerEvent) => this.emit_mouse_event(event, name))
    }
    canvas.addEventListener('pointercancel', this.#onPointerCancel)
    canvas.addEventListener('contextrestored', this.#onRestart)
    for (const type of TOUCHES) canvas.addEventListener(type, this.#onTouch, { passive: true })
    this.#swipes = new Hammer.Manager(canvas)
    this.#swipes.add(new Hammer.Swipe({ direction: Hammer.DIRECTION_ALL }))
    this.#swipes.on('swipe', (data) =>
      this.events.fire('stage:swipe', { target_id: this.name, data }),
    )
  }

  /** When the graphics driver restarts, the browser empties all canvases, those of texts, too. */
  readonly #onRestart = () => {
    this.#adaptToSize()
    this.get_app().renderer.runners.contextChange.emit()
  }

  /** A touch that the phone takes away has no release. */
  readonly #onPointerCancel = () => this.events.emit_break_event()

  /** The renderer's own events don't tell how many fingers there are. */
  readonly #onTouch = (event: TouchEvent) => {
    if (this.cancel_multi_touch && event.touches.length > 1) this.events.emit_break_event()
  }
}
