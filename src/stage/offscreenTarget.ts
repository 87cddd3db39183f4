import { Matrix, Rectangle, RendererType, RenderTexture, Texture } from 'pixi.js'

import type { Point, Size } from './geometry.ts'
import type { StageApp } from './stageApp.ts'

type Box = Point & Size

/** A drawing of the stage beside its canvas, to read its pixels. */
export class OffscreenTarget {
  readonly #app: StageApp
  readonly #texture: RenderTexture
  readonly #context: CanvasRenderingContext2D | null = null

  constructor(app: StageApp) {
    this.#app = app
    if (app.get_renderer_type() !== RendererType.CANVAS) {
      this.#texture = RenderTexture.create({ width: 1, height: 1 })
      return
    }
    const resource = document.createElement('canvas')
    // Asked for first: a canvas in the graphics card's memory takes milliseconds to read.
    this.#context = resource.getContext('2d', { willReadFrequently: true })
    this.#texture = RenderTexture.create({ width: 1, height: 1, resource })
  }

  /** The corner is what shows at the top left, in stage units with y down. */
  draw(corner: Point, { width, height }: Size, pixelsPerUnit: number): void {
    const { renderer, stage } = this.#app.get_app()
    this.#texture.source.resize(width, height)
    renderer.render({
      container: stage,
      target: this.#texture,
      clear: true,
      clearColor: renderer.background.colorRgba,
      transform: new Matrix().translate(-corner.x, -corner.y).scale(pixelsPerUnit, pixelsPerUnit),
    })
    // The renderer would look for the next press at the places of this drawing.
    stage.renderGroup.worldTransform.copyFrom(stage.localTransform)
  }

  /** Red, green, blue and alpha of each pixel, rows from the top. */
  pixels({ x, y, width, height }: Box): Uint8ClampedArray {
    if (this.#context) return this.#context.getImageData(x, y, width, height).data
    return this.#app.get_extract_module().pixels(this.#cut({ x, y, width, height })).pixels
  }

  canvas(box: Box): HTMLCanvasElement {
    return this.#app.get_extract_module().canvas(this.#cut(box)) as HTMLCanvasElement
  }

  destroy(): void {
    this.#texture.destroy(true)
  }

  #cut({ x, y, width, height }: Box): Texture {
    return new Texture({
      source: this.#texture.source,
      frame: new Rectangle(x, y, width, height),
    })
  }
}
