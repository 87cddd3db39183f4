/*
 * Keeps one coloured frame with a small tab for each marked actor or video. The container class
 * finds or makes boxes through a map shared with them, and each box follows its target, redraws
 * itself on a new size and deletes its own entry when destroyed. A change of theme reaches the
 * existing boxes and is kept for later ones.
 */
import { Container, Graphics, Sprite, Texture } from 'pixi.js'

import { is_video } from '#stage/playables/videoPlayable.ts'
import type { StageApp } from '#stage/stageApp.ts'
import type { StageData } from '#stage/stageData.ts'
import { textureFrom } from '#stage/textures/textureCache.ts'

import { followTarget, type OutlineTarget } from './outlineFollower.ts'

export interface CooperationTheme {
  color: string | number
  /** Of the tab on the box. */
  icon_url: string
}

const LINE_WIDTH = 2
const CORNER_RADIUS = 4
const MIN_BOX = 54
const ICON_WIDTH = 43
const ICON_HEIGHT = 5

/** Marks actors and videos, one box each, all in one colour. */
export class CooperationBoxContainer {
  readonly app: StageApp
  readonly data: StageData
  readonly container = new Container({ label: 'cooperation_boxes', eventMode: 'none' })
  /** By the ids of their targets. */
  readonly cache = new Map<string, CooperationBox>()
  theme: CooperationTheme

  constructor(theme: CooperationTheme, app: StageApp, data: StageData) {
    this.theme = theme
    this.app = app
    this.data = data
  }

  set_parent(parent: Container): void {
    parent.addChild(this.container)
  }

  load_actor_box(actor_id: string): CooperationBox | undefined {
    const actor = this.data.get_internal_actor(actor_id)
    return actor && this.load_box(actor)
  }

  load_video_box(video: unknown): CooperationBox | undefined {
    return is_video(video) ? this.load_box(video) : undefined
  }

  /** The box that the target has, or a new one. */
  load_box(target: OutlineTarget): CooperationBox {
    // Actors and videos share this map, so their ids must not coincide: a second target with a
    // known id would get the first one's box.
    const known = this.cache.get(target.id)
    if (known) return known
    const box = new CooperationBox(this.app, target, this.theme, this.cache)
    this.container.addChild(box.container)
    this.cache.set(target.id, box)
    return box
  }

  get_box(id: string): CooperationBox | undefined {
    return this.cache.get(id)
  }

  set_theme(theme: CooperationTheme): void {
    this.theme = theme
    for (const box of this.cache.values()) box.update_theme(theme)
  }

  hide_all_boxes(): void {
    for (const box of this.cache.values()) box.set_visible(false)
  }

  destroy_all_boxes(): void {
    // Walks a copy, because each box deletes itself from the map as it goes.
    for (const box of [...this.cache.values()]) box.destroy()
  }

  destroy(): void {
    // The boxes go first, since destroying the container alone would neither end their following
    // nor destroy them.
    this.destroy_all_boxes()
    this.container.destroy()
  }
}

class CooperationBox {
  readonly id: string
  readonly app: StageApp
  readonly target: OutlineTarget
  readonly container = new Container()
  readonly icon = new Sprite({ width: ICON_WIDTH, height: ICON_HEIGHT })
  theme: CooperationTheme
  /**
   * What the caller wants, kept apart from the target's own visibility. The box shows only when
   * both are true, so a hidden box stays hidden when its target reappears.
   */
  box_visible = true
  readonly #frame = new Graphics()
  readonly #cache: Map<string, CooperationBox>
  readonly #unfollow: () => void
  /**
   * Remembered so that a new theme can redraw the frame without waiting for the target to report a
   * size.
   */
  #size = { width: MIN_BOX, height: MIN_BOX }

  constructor(
    app: StageApp,
    target: OutlineTarget,
    theme: CooperationTheme,
    cache: Map<string, CooperationBox>,
  ) {
    this.id = target.id
    this.app = app
    this.target = target
    this.theme = theme
    this.#cache = cache
    this.container.addChild(this.#frame, this.icon)
    this.#unfollow = followTarget(this.container, target, {
      draw: ({ width, height }) => {
        // Each side is raised on its own: a target of 30 by 80 gets a frame of 54 by 80.
        this.#size = { width: Math.max(width, MIN_BOX), height: Math.max(height, MIN_BOX) }
        this.draw()
      },
      on_visible: (visible) => {
        this.container.visible = visible && this.box_visible
      },
      on_destroy: () => this.destroy(),
    })
    void this.#loadIcon()
  }

  draw(): void {
    const { width, height } = this.#size
    const [left, top] = [-width / 2, -height / 2]
    this.#frame
      .clear()
      .roundRect(left, top, width, height, CORNER_RADIUS)
      .stroke({ width: LINE_WIDTH, color: this.theme.color })
    // The tab stands on the frame's upper left corner. With a height of 54 the top is -27, so the
    // tab begins at -32 and ends where the frame starts.
    this.icon.position.set(left, top - ICON_HEIGHT)
  }

  update_theme(theme: CooperationTheme): void {
    this.theme = theme
    this.draw()
    void this.#loadIcon()
  }

  set_visible(visible: boolean): void {
    this.box_visible = visible
    this.container.visible = visible && this.target.get_visible()
  }

  /**
   * Runs on request and when the target is destroyed. With the entry gone, load_box can make a
   * fresh box for the same id.
   */
  destroy(): void {
    this.#unfollow()
    this.#cache.delete(this.id)
    this.container.destroy({ children: true })
  }

  async #loadIcon(): Promise<void> {
    // Holds the theme as it was when loading began. If a second theme arrives while the first icon
    // still loads, the late texture no longer matches and is dropped.
    const { theme, icon } = this
    try {
      const texture = theme.icon_url ? await textureFrom(theme.icon_url) : Texture.EMPTY
      // The theme may have changed again.
      if (icon.destroyed || this.theme !== theme) return
      icon.texture = texture
      // The texture arrives after the frame was drawn, so another render is asked for.
      this.app.render()
    } catch (error) {
      // A failed load costs only the icon; the frame stays. As the error ends here, callers need
      // not await the promise.
      console.warn('the picture of a box is missing', error)
    }
  }
}
