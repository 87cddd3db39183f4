import { Container, Rectangle, Sprite, Texture, TilingSprite } from 'pixi.js'

import type { Point, Size } from './geometry.ts'

interface Pose {
  /** Of the pivot, from the rectangle's top left corner. */
  position: Point
  /** Below 0 where the picture is mirrored. */
  scale: Point
  rotation: number
  /** In the rectangle's middle, as large as it was fitted and upright. */
  isAtRest: boolean
}

/** Draws a picture into a rectangle around the origin. It repeats where it ends. */
export class BackgroundPicture {
  readonly container = new Container({ eventMode: 'static', interactiveChildren: false })
  readonly #tiles = new TilingSprite({ texture: Texture.EMPTY, anchor: 0.5 })
  // A repeating picture blends its far side into each rim: at rest it is drawn once instead.
  readonly #single = new Sprite({ anchor: 0.5 })

  constructor() {
    this.container.addChild(this.#tiles, this.#single)
  }

  get texture(): Texture {
    return this.#tiles.texture
  }

  /** The pivot is measured from the picture's top left corner. */
  setTexture(texture: Texture, pivot: Point): void {
    this.#tiles.texture = texture
    this.#tiles.tileTransform.pivot.copyFrom(pivot)
  }

  setSize({ width, height }: Size): void {
    this.#tiles.setSize(width, height)
    this.container.hitArea = new Rectangle(-width / 2, -height / 2, width, height)
  }

  draw({ position, scale, rotation, isAtRest }: Pose): void {
    const tiles = this.#tiles
    const { texture } = tiles
    tiles.tilePosition = position
    tiles.tileScale = scale
    tiles.tileRotation = rotation
    const isEmpty = texture === Texture.EMPTY
    const isSingle = isAtRest && !isEmpty && !texture.trim && !texture.rotate
    tiles.visible = !isEmpty && !isSingle
    this.#single.visible = isSingle
    if (!isSingle) return
    this.#dropCutting()
    this.#single.texture = cutMiddle(texture, {
      width: tiles.width / Math.abs(scale.x),
      height: tiles.height / Math.abs(scale.y),
    })
    this.#single.scale.copyFrom(scale)
  }

  destroy(): void {
    this.#dropCutting()
    this.container.destroy({ children: true })
  }

  #dropCutting(): void {
    if (this.#single.texture !== Texture.EMPTY) this.#single.texture.destroy()
    this.#single.texture = Texture.EMPTY
  }
}

/** Only what shows: a picture that hung over the view's border would slide in with its scene. */
function cutMiddle({ source, frame }: Texture, visible: Size): Texture {
  const width = Math.min(frame.width, visible.width)
  const height = Math.min(frame.height, visible.height)
  const left = frame.x + (frame.width - width) / 2
  const top = frame.y + (frame.height - height) / 2
  return new Texture({ source, frame: new Rectangle(left, top, width, height) })
}
