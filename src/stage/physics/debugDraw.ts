import { type b2World, DrawShapes, type RGBA, type XY } from '@box2d/core'
import { DebugDraw as LibraryDraw } from '@box2d/debug-draw'
import { DrawParticleSystems } from '@box2d/particles'

import type { StageApp } from '../stageApp.ts'
import { metres_to_pixels } from './physicsUnits.ts'

/** Draws the shapes of a world on a canvas of its own, right above the stage's. */
export class DebugDraw extends LibraryDraw {
  readonly #app: StageApp
  readonly #context: CanvasRenderingContext2D

  constructor(app: StageApp, parent: HTMLElement) {
    const overlay = document.createElement('canvas')
    overlay.style.cssText = 'position: absolute; top: 0; left: 0; pointer-events: none'
    const context = overlay.getContext('2d')!
    super(context)
    this.#app = app
    this.#context = context
    parent.append(overlay)
    this.clear()
  }

  /** Follows the size of the stage. */
  clear(): void {
    const { width, height, style } = this.#app.get_app().canvas
    const overlay = this.#context.canvas
    // Any width empties a canvas, even the same one.
    Object.assign(overlay, { width, height })
    Object.assign(overlay.style, { width: style.width, height: style.height })
  }

  draw(world: b2World): void {
    this.Prepare(0, 0, metres_to_pixels(1) * this.#app.get_app_view_resolution())
    DrawShapes(this, world)
    DrawParticleSystems(this, world)
    this.Finish()
  }

  destroy(): void {
    this.#context.canvas.remove()
  }

  /** Almost without a filling, so that the actors show. */
  override DrawSolidPolygon(vertices: XY[], count: number, colour: RGBA): void {
    // What is awake comes in pink.
    const shown = colour.r === 0.9 ? { ...colour, g: 0.9, b: 0.9 } : colour
    this.DrawPolygon(vertices, count, shown)
    this.#context.fillStyle = LibraryDraw.MakeStyleString(shown, 0.1)
    this.#context.fill()
  }
}
