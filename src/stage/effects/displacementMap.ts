import { type Container, Sprite, Texture } from 'pixi.js'

import type { StageApp } from '../stageApp.ts'
import { StageError } from '../stageResult.ts'
import { textureFrom } from '../textures/textureCache.ts'

/** The picture whose colours tell how far an effect shifts each point. It is never drawn itself. */
export class DisplacementMap {
  readonly sprite = new Sprite({ texture: Texture.EMPTY, anchor: 0.5, eventMode: 'none' })
  readonly #app: StageApp
  /** Called when the first picture is there: an empty map would shift everything. */
  readonly #onReady: () => void
  #image = ''

  constructor(app: StageApp, parent: Container, on_ready: () => void) {
    this.#app = app
    this.#onReady = on_ready
    parent.addChild(this.sprite)
  }

  get is_ready(): boolean {
    return this.sprite.texture !== Texture.EMPTY
  }

  /** Keeps the present picture until the new one has loaded, or if it can't be. */
  show(image: string): void {
    if (image === this.#image) return
    this.#image = image
    textureFrom(image)
      .then((texture) => {
        if (this.#image !== image || this.sprite.destroyed) return
        const { width, height } = this.#app.get_app_view_size()
        this.sprite.texture = texture
        this.sprite.setSize(2 * width, 2 * height)
        this.#onReady()
      })
      .catch(() => {
        // The next call may find it.
        if (this.#image === image) this.#image = ''
        // Making it tells the console.
        return new StageError(`Cannot load the displacement map ${image}`)
      })
  }

  /** To the right, and back by the width of a view when its left edge comes into sight. */
  drift(speed: number): void {
    const { sprite } = this
    const left = sprite.x - sprite.width / 2
    if (left > -this.#app.get_app_view_size().width / 2) sprite.x -= sprite.width / 2
    sprite.x += speed
  }
}
