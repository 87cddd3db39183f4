import 'pixi.js/filters'
import { TwistFilter } from 'pixi-filters/twist'
import type { Container, FilterSystem, RenderSurface, Texture } from 'pixi.js'

import type { Point } from '../geometry.ts'
import { filterAreaOf } from './filterArea.ts'

/** Twists around a point that may move, given in the coordinates of the node's parent. */
export class CentredTwist extends TwistFilter {
  readonly #node: Container
  readonly #findCentre: () => Point

  constructor(node: Container, findCentre: () => Point, padding = 0) {
    super({ padding, angle: 0 })
    this.resolution = 'inherit'
    // A cut picture would be twisted into its own cut edge.
    this.clipToViewport = false
    this.#node = node
    this.#findCentre = findCentre
  }

  override apply(
    system: FilterSystem,
    input: Texture,
    output: RenderSurface,
    clear: boolean,
  ): void {
    const area = filterAreaOf(system, input)
    const centre = this.#node.parent!.worldTransform.apply(this.#findCentre())
    this.offset = { x: centre.x - area.x, y: centre.y - area.y }
    super.apply(system, input, output, clear)
  }
}
