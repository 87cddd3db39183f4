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

  /** Valid until the next drawing, or until this is destroyed. */
  get texture(): Texture {
    return this.#texture
  }

  /** The corner is what shows at the top left, in stage units with y down. The size is in pixels. */
  draw(corner: Point, { width, height }: Size, pixelsPerUnit: number): void {
    const { renderer, stage } = this.#app.get_app()
    // Filters measure in the target's units, not in its pixels.
    this.#texture.source.resize(width / pixelsPerUnit, height / pixelsPerUnit, pixelsPerUnit)
    renderer.render({
      container: stage,
      target: this.#texture,
      clear: true,
      clearColor: renderer.background.colorRgba,
      transform: new Matrix().translate(-corner.x, -corner.y),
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
    const { source } = this.#texture
    const p = source.resolution
    return new Texture({ source, frame: new Rectangle(x / p, y / p, width / p, height / p) })
  }
}
