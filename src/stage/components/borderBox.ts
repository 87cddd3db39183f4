/*
 * Draws one outline and moves it from actor to actor. Choosing a target starts the following,
 * whose callbacks redraw, show or hide the same graphic. The following ends when another actor is
 * chosen, the box is hidden or the box is destroyed.
 */
import { type Container, Graphics } from 'pixi.js'

import type { Actor } from '#stage/actor/actor.ts'
import type { StageApp } from '#stage/stageApp.ts'
import type { StageData } from '#stage/stageData.ts'
import { StageError } from '#stage/stageResult.ts'

import { setDropShadow } from './dropShadow.ts'
import { followTarget } from './outlineFollower.ts'

const LINE = { width: 1.5, color: 0xffffff }
const HALO = { color: 0x212326, alpha: 0.3, blur: 0.5, distance: 0, angle: 0 }

/** A thin white outline around one actor at a time. */
export class BorderBox {
  readonly app: StageApp
  readonly data: StageData
  readonly box = new Graphics({ label: 'border_box', visible: false, eventMode: 'none' })
  #target: Actor | undefined
  #unfollow: (() => void) | undefined

  constructor(app: StageApp, data: StageData) {
    this.app = app
    this.data = data
    setDropShadow(this.box, app, HALO)
  }

  set_parent(parent: Container): void {
    parent.addChild(this.box)
  }

  set_target_actor(actor_id: string): StageError | undefined {
    const actor = this.data.get_internal_actor(actor_id)
    if (!actor) return new StageError(`Cannot find actor ${actor_id}`)
    // Choosing the same actor again leaves the running follower as it is and renders nothing.
    if (actor === this.#target) return undefined
    // The old follower has to stop first, or two actors would steer the same graphic.
    this.#unfollow?.()
    this.#target = actor
    this.#unfollow = followTarget(this.box, actor, {
      // Centred on the graphic's own origin: a size of 100 by 40 runs from -50, -20 to 50, 20.
      draw: ({ width, height }) =>
        this.box
          .clear()
          .rect(-width / 2, -height / 2, width, height)
          .stroke(LINE),
      on_visible: (visible) => {
        this.box.visible = visible
      },
      on_destroy: () => this.hide(),
    })
    this.app.render()
    return undefined
  }

  get_target_actor(): string | undefined {
    return this.#target?.id
  }

  /**
   * Also reached when the followed actor is destroyed, so that no reference to it stays here.
   */
  hide(): void {
    if (!this.#target) return
    this.#unfollow?.()
    this.#target = undefined
    this.box.visible = false
    this.app.render()
  }

  destroy(): void {
    this.#unfollow?.()
    this.box.destroy()
  }
}
