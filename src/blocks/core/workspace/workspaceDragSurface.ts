import type { Vec2 } from '../util/vec2.ts'

export interface WorkspaceDragSurfaceSvg {
  get_svg(): SVGSVGElement
  translate_surface(x: number, y: number): void
  set_contents_and_show(
    canvas: SVGElement,
    bubbles: SVGElement | undefined,
    previous: Element | undefined,
    scale: number,
  ): void
  get_surface_translation(): Vec2
  clear_and_hide(group: SVGElement): void
}
/** Carries all blocks while the workspace is scrolled by hand. */
export class WorkspaceDragSurfaceSvg {
  readonly container: Element

  constructor(container: Element, _after: Element) {
    this.container = container
  }
}
