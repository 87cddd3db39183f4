import { Sprite } from 'pixi.js'

import { EaseType } from './eases.ts'
import { CentredTwist } from './effects/centredTwist.ts'
import { deg_to_rad, type Point } from './geometry.ts'
import { OffscreenTarget } from './offscreenTarget.ts'
import type { StageApp } from './stageApp.ts'
import type { StageScene } from './stageScene.ts'
import { TransitionType } from './stageTypes.ts'
import { TweenTimeline } from './tweenTimeline.ts'

type SlideType = Extract<TransitionType, `slide_${string}`>
type BounceType = Extract<TransitionType, `bounce_${string}`>

/** In seconds. */
const DURATION = 0.5
const BOUNCE_DURATION = 1
const DISTORT_DELAY = 0.1

/** Leads from one scene of a stage to the next. */
export class SceneTransition {
  readonly app: StageApp
  readonly tl: TweenTimeline
  /** What the running transition moves. */
  #scenes: StageScene[] = []
  /** Of the scene that a bounce has put on top. */
  in_scene_origin_z_index: number | undefined
  /** Snapshots that a distortion twists. */
  out_sprite: Sprite | undefined
  in_sprite: Sprite | undefined

  constructor(app: StageApp) {
    this.app = app
    this.tl = new TweenTimeline(app)
  }

  /** A transition that still runs is over at once, and code that waits for it isn't told. */
  set_transition(
    type: string,
    out_scene: StageScene,
    in_scene: StageScene,
    on_done?: () => void,
  ): void {
    const interrupted = this.#scenes
    this.clear_tl()
    for (const scene of interrupted) scene.container.visible = scene === out_scene
    this.#scenes = [out_scene, in_scene]
    for (const scene of this.#scenes) scene.add_listener('destroy', this.clear_tl)
    this.tl.set_complete_handler(() => {
      this.reset_scenes()
      on_done?.()
    })
    switch (type) {
      case TransitionType.SLIDE_UP:
      case TransitionType.SLIDE_DOWN:
      case TransitionType.SLIDE_LEFT:
      case TransitionType.SLIDE_RIGHT:
        return this.set_slide_transition(out_scene, in_scene, type)
      case TransitionType.BOUNCE_UP:
      case TransitionType.BOUNCE_DOWN:
      case TransitionType.BOUNCE_LEFT:
      case TransitionType.BOUNCE_RIGHT:
        return this.set_bounce_transition(in_scene, type)
      case TransitionType.FADE_IN_OUT:
        return this.set_fade_transition(out_scene, in_scene)
      case TransitionType.DISTORT:
        return this.set_distort_transition(out_scene, in_scene)
      default:
        this.clear_tl()
        on_done?.()
    }
  }

  set_slide_transition(out_scene: StageScene, in_scene: StageScene, type: SlideType): void {
    const { x, y } = this.#startOf(type)
    in_scene.container.visible = true
    this.tl
      .to(out_scene.container, DURATION, { x: 0 - x, y: 0 - y })
      .from_to(in_scene.container, DURATION, { x, y }, { x: 0, y: 0 })
  }

  set_bounce_transition(in_scene: StageScene, type: BounceType): void {
    const { container } = in_scene
    const scenes = this.app.get_scene_container()
    this.in_scene_origin_z_index = scenes.getChildIndex(container)
    scenes.addChild(container)
    container.visible = true
    const there = { x: 0, y: 0, ease: EaseType.BOUNCE }
    this.tl.from_to(container, BOUNCE_DURATION, this.#startOf(type), there)
  }

  set_fade_transition(out_scene: StageScene, in_scene: StageScene): void {
    in_scene.container.visible = true
    this.tl
      .to(out_scene.container, DURATION, { alpha: 0 })
      .from_to(in_scene.container, DURATION, { alpha: 0 }, { alpha: 1 })
  }

  /** Needs WebGL. */
  set_distort_transition(out_scene: StageScene, in_scene: StageScene): void {
    in_scene.container.visible = false
    out_scene.container.visible = true
    const out_sprite = this.#takeSnapshot()
    out_scene.container.visible = false
    in_scene.container.visible = true
    const in_sprite = this.#takeSnapshot()
    this.app.get_app().stage.addChild(out_sprite, in_sprite)
    this.out_sprite = out_sprite
    this.in_sprite = in_sprite
    this.tl
      .to(out_sprite, DURATION, { alpha: 0 })
      .to(this.#twist(out_sprite), DURATION, { angle: deg_to_rad(-227.8) })
      .from_to(in_sprite, DURATION, { alpha: 0 }, { alpha: 1 }, DISTORT_DELAY)
      .from_to(
        this.#twist(in_sprite),
        DURATION,
        { angle: deg_to_rad(189) },
        { angle: 0 },
        DISTORT_DELAY,
      )
  }

  /** Ends the running transition without a word. */
  readonly clear_tl = (): void => {
    this.tl.clear()
    this.reset_scenes()
  }

  reset_scenes(): void {
    const [, in_scene] = this.#scenes
    for (const scene of this.#scenes) {
      scene.container.position.set(0, 0)
      scene.container.alpha = 1
      scene.remove_listener('destroy', this.clear_tl)
    }
    this.#scenes = []
    if (in_scene && this.in_scene_origin_z_index !== undefined) {
      const scenes = this.app.get_scene_container()
      // Other scenes may have gone meanwhile.
      const index = Math.min(this.in_scene_origin_z_index, scenes.children.length - 1)
      scenes.setChildIndex(in_scene.container, index)
    }
    this.in_scene_origin_z_index = undefined
    for (const sprite of [this.out_sprite, this.in_sprite]) {
      sprite?.destroy({ texture: true, textureSource: true })
    }
    this.out_sprite = undefined
    this.in_sprite = undefined
  }

  /** One view away, on the side from which the next scene comes. */
  #startOf(type: SlideType | BounceType): Point {
    const { width, height } = this.app.get_app_view_size()
    switch (type) {
      case TransitionType.SLIDE_UP:
      case TransitionType.BOUNCE_UP:
        return { x: 0, y: height }
      case TransitionType.SLIDE_DOWN:
      case TransitionType.BOUNCE_DOWN:
        return { x: 0, y: -height }
      case TransitionType.SLIDE_LEFT:
      case TransitionType.BOUNCE_LEFT:
        return { x: width, y: 0 }
      case TransitionType.SLIDE_RIGHT:
      case TransitionType.BOUNCE_RIGHT:
        return { x: -width, y: 0 }
    }
  }

  /** Of the whole stage as it is now. */
  #takeSnapshot(): Sprite {
    const { width, height } = this.app.get_app_view_size()
    const target = new OffscreenTarget(this.app)
    const corner = { x: -width / 2, y: -height / 2 }
    target.draw(corner, this.app.get_app().canvas, this.app.get_app_view_resolution())
    return new Sprite({ texture: target.texture, anchor: 0.5, eventMode: 'none' })
  }

  #twist(sprite: Sprite): CentredTwist {
    const { width, height } = this.app.get_app_view_size()
    const filter = new CentredTwist(sprite, () => sprite.position, 10)
    filter.radius = Math.min(width, height)
    sprite.filters = [filter]
    return filter
  }
}
