/*
 * Plays a row of textures once, driven by the stage's frame callback. `play` arms the completion
 * and starts at the first picture; the sprite's own end, or another `play`, reports that end once.
 * `pause` and `resume` only halt and continue the sprite. The frame callback lasts from the
 * constructor to `destroy`, whether or not anything plays.
 */
import { AnimatedSprite, Container, type Texture, type Ticker } from 'pixi.js'

import type { Point, Size } from '../geometry.ts'
import type { StageApp } from '../stageApp.ts'
import { Completion } from './completion.ts'
import { scaleNode, setNodeScale } from './playableScale.ts'
import type { PlayHandlers } from './videoPlayable.ts'

/** Frames for each frame of the stage: about 10 a second. */
const ANIMATION_SPEED = 0.17

/** Pictures that are shown one after the other, once. */
export class AnimatedPlayable {
  readonly id: string
  readonly app: StageApp
  readonly container = new Container({ pivot: 0.5 })
  readonly animated_actor: AnimatedSprite
  ended = false
  is_played = false
  readonly #completion = new Completion()

  constructor(id: string, textures: Texture[], parent: Container, app: StageApp, scale?: number) {
    this.id = id
    this.app = app
    this.container.label = id
    this.animated_actor = new AnimatedSprite({
      textures,
      loop: false,
      anchor: 0.5,
      animationSpeed: ANIMATION_SPEED,
      // The page's own ticker would run beside the stage's.
      autoUpdate: false,
      onComplete: () => this.#complete(),
    })
    this.container.addChild(this.animated_actor)
    scaleNode(this.container, app, scale)
    parent.addChild(this.container)
    app.add_frame_callback(this.#onFrame)
  }

  get_id(): string {
    return this.id
  }

  /** From the start. Of the handlers only the one for the end is called. */
  play(handlers?: PlayHandlers): void {
    // A playback that is still running ends here, before its handler is replaced below, so its own
    // starter hears of it.
    this.#complete()
    // The handler of the end may have removed this animation.
    if (this.container.destroyed) return
    this.ended = false
    // Without handlers the callback of the last call stays in place.
    if (handlers) this.#completion.callback = handlers.on_complete
    this.#completion.start()
    this.animated_actor.gotoAndPlay(0)
    this.is_played = true
  }

  resume(): void {
    // One that has ended, or hasn't been played yet, stays still.
    if (this.is_played && !this.ended) this.animated_actor.play()
  }

  pause(): void {
    this.animated_actor.stop()
  }

  set_visible(visible: boolean): void {
    this.container.visible = visible
  }

  set_position(x: number, y: number): void {
    // Callers count y upwards, Pixi downwards.
    this.container.position.set(x, 0 - y)
  }

  set_is_played_state(is_played: boolean): void {
    this.is_played = is_played
  }

  get_position(): Point {
    const { x, y } = this.container.position
    return { x, y: 0 - y }
  }

  get_visible(): boolean {
    return this.container.visible
  }

  set_pixi_scale(x: number, y?: number): void {
    setNodeScale(this.container, x, y)
  }

  get_scale(): Point {
    const { x, y } = this.container.scale
    return { x, y }
  }

  set_scale(x: number, y?: number): void {
    this.set_pixi_scale(x, y)
  }

  get_size(): Size {
    const { width, height } = this.container
    return { width, height }
  }

  destroy(): void {
    // Otherwise the next frame would update a destroyed sprite.
    this.app.remove_frame_callback(this.#onFrame)
    this.container.destroy({ children: true })
  }

  #complete(): void {
    // Set before the handler runs: that may call `play`, and setting it afterwards would mark the
    // new playback as over.
    this.ended = true
    this.#completion.finish()
  }

  /**
   * The sprite reads only `deltaTime` of a ticker, so this small object will do. At a `deltaTime`
   * of 1 and a speed of 0.17, a picture stays for about six frames.
   */
  readonly #onFrame = (deltaTime: number) => this.animated_actor.update({ deltaTime } as Ticker)
}
