import { Container } from 'pixi.js'

import { ease, EaseType } from './eases.ts'
import type { StageApp } from './stageApp.ts'

interface TweenState {
  x?: number
  y?: number
  alpha?: number
  /** Switched at once, not tweened. */
  visible?: boolean
  angle?: number
  ease?: EaseType
}

/** A node of the renderer, or a filter that only has an angle. */
type TweenTarget = Container | { angle: number }

interface TweenDefinition {
  target: TweenTarget
  /** In seconds, like the delay. */
  duration: number
  to_options: TweenState
  delay?: number
}

const PROPERTIES = ['x', 'y', 'alpha', 'angle'] as const
type Property = (typeof PROPERTIES)[number]

type Updater = (progress: number) => void

/** Tweens that run side by side on the stage's own frames. */
export class TweenTimeline {
  readonly app: StageApp
  readonly #running = new Set<() => void>()
  #onComplete: (() => void) | undefined

  constructor(app: StageApp) {
    this.app = app
  }

  to(target: TweenTarget, duration: number, to_options: TweenState, delay?: number): this {
    this.create_tween({ target, duration, to_options, delay })
    return this
  }

  /** Puts the target into that state and takes it back to the present one. */
  from(target: TweenTarget, duration: number, from_options: TweenState, delay?: number): this {
    const present: TweenState = { angle: target.angle }
    if (target instanceof Container) {
      const { x, y, visible, alpha } = target
      Object.assign(present, { x, y, visible, alpha })
    }
    return this.from_to(target, duration, from_options, present, delay)
  }

  from_to(
    target: TweenTarget,
    duration: number,
    from_options: TweenState,
    to_options: TweenState,
    delay?: number,
  ): this {
    this.set_target_initial_state(target, from_options)
    return this.to(target, duration, to_options, delay)
  }

  set_target_initial_state(target: TweenTarget, { x, y, alpha, visible, angle }: TweenState): void {
    if (angle !== undefined) target.angle = angle
    if (!(target instanceof Container)) return
    if (x !== undefined) target.x = x
    if (y !== undefined) target.y = y
    if (alpha !== undefined) target.alpha = alpha
    if (visible !== undefined) target.visible = visible
  }

  create_tween({ target, duration, to_options, delay = 0 }: TweenDefinition): void {
    const start = performance.now() + 1000 * delay
    const type = to_options.ease ?? EaseType.QUAD
    const updaters = PROPERTIES.flatMap((property) => {
      const value = to_options[property]
      const updater = value !== undefined && this.update_attributes(target, value, property)
      return updater || []
    })
    if (target instanceof Container && to_options.visible !== undefined) {
      target.visible = to_options.visible
    }
    const onFrame = () => {
      const part = (performance.now() - start) / (1000 * duration)
      if (part < 0) return
      const isOver = part > 1
      for (const update of updaters) update(isOver ? 1 : ease(type, part))
      if (isOver) this.remove_ticker(onFrame)
    }
    this.#running.add(onFrame)
    this.app.add_frame_callback(onFrame)
  }

  /** Nothing where there is nothing to do. */
  update_attributes(target: TweenTarget, value: number, property: Property): Updater | undefined {
    const node = target as Container
    if (property !== 'angle' && !(target instanceof Container)) return undefined
    const from = node[property]
    if ((property === 'x' || property === 'y') && from === value) return undefined
    return (progress) => {
      node[property] = progress === 1 ? value : from + (value - from) * progress
    }
  }

  /** Called once, when the last running tween ends. */
  set_complete_handler(callback: () => void): void {
    this.#onComplete = callback
  }

  get_cache_size(): number {
    return this.#running.size
  }

  /** The targets stay where they are, and nobody is told. */
  clear(): void {
    for (const onFrame of this.#running) this.app.remove_frame_callback(onFrame)
    this.#running.clear()
    this.#onComplete = undefined
  }

  remove_ticker(onFrame: () => void): void {
    this.app.remove_frame_callback(onFrame)
    this.#running.delete(onFrame)
    if (this.#running.size) return
    const complete = this.#onComplete
    // First, for the callback may start the next tweens with a handler of their own.
    this.#onComplete = undefined
    complete?.()
  }
}
