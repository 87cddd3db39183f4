import type { Vec2 } from './vec2.ts'

const NUMBER = '([-+\\d.e]+)'
const MORE = `[ ,]\\s*${NUMBER}\\s*`
const ATTRIBUTE = new RegExp(`translate\\(\\s*${NUMBER}(?:${MORE}\\))?`)
const STYLE = new RegExp(`transform:\\s*translate\\(\\s*${NUMBER}px(?:${MORE}px)*`)
const STYLE_3D = new RegExp(`transform:\\s*translate3d\\(\\s*${NUMBER}px${MORE}px${MORE}px`)
const SCALE = new RegExp(`scale\\(\\s*${NUMBER}\\s*\\)`)

/** How far the element lies from its parent's origin, by its attributes and its style. */
export function get_relative_xy(element: Element): Vec2 {
  const place: Vec2 = [whole_number(element, 'x'), whole_number(element, 'y')]
  const transform = element.getAttribute('transform') ?? ''
  const style = element.getAttribute('style') ?? ''
  for (const match of [ATTRIBUTE.exec(transform), STYLE.exec(style) ?? STYLE_3D.exec(style)]) {
    if (!match) continue
    place[0] += parseFloat(match[1] ?? '')
    place[1] += parseFloat(match[2] ?? '0')
  }
  return place
}
const whole_number = (element: Element, name: string) =>
  parseInt(element.getAttribute(name) ?? '') || 0

export const get_scale = (element: Element): number =>
  parseFloat(SCALE.exec(element.getAttribute('transform') ?? '')?.[1] ?? '1')

/** The place inside the element into which the workspace was injected. */
export function get_injection_div_xy(element: Element): Vec2 {
  let [x, y]: Vec2 = [0, 0]
  for (let each: Element | null = element; each; each = each.parentElement) {
    const offset = get_relative_xy(each)
    const scale = get_scale(each)
    x = offset[0] + x * scale
    y = offset[1] + y * scale
    if (each.classList.contains('injectionDiv')) break
  }
  return [x, y]
}

/** Changes the parts that are given, and leaves the rest of the style's transform as it is. */
export function set_transform_style(
  element: HTMLElement | SVGElement,
  x?: number,
  y?: number,
  scale?: number,
): void {
  const old = element.style.transform || 'translate(0px, 0px) scale(1)'
  let text = old
  if (x !== undefined || y !== undefined) {
    const [, old_x = 0, old_y = 0] =
      /translate\(([-+\d.e]+)px(?:,\s*([-+\d.e]+)px)?/.exec(old) ?? []
    text = text.replace(/translate\([^)]*\)/, `translate(${x ?? old_x}px, ${y ?? old_y}px)`)
  }
  if (scale !== undefined) text = text.replace(/scale\([^)]*\)/, `scale(${scale})`)
  if (text !== old) element.style.transform = text
}

/** The place of the pointer in the SVG's own units. */
export const mouse_to_svg = (
  { clientX, clientY }: MouseEvent,
  svg: SVGSVGElement,
  matrix: DOMMatrix | undefined = svg.getScreenCTM()?.inverse(),
): DOMPoint => new DOMPoint(clientX, clientY).matrixTransform(matrix)
