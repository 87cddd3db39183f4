import type { Box, Size } from './rect.ts'
import type { Vec2 } from './vec2.ts'

/** The computed value, "" when there is none. */
export const get_computed_style = (element: Element, property: string): string =>
  getComputedStyle(element).getPropertyValue(property)

export const get_style = (element: Element, property: string): string | undefined =>
  get_computed_style(element, property) || undefined

/** The size on the page, also of an element that isn't displayed. */
export function get_size(element: HTMLElement | SVGElement): Size {
  const { style } = element
  if (get_style(element, 'display') !== 'none') return measure(element)
  const { display, position, visibility } = style
  Object.assign(style, { display: 'inline', position: 'absolute', visibility: 'hidden' })
  const size = measure(element)
  Object.assign(style, { display, position, visibility })
  return size
}

function measure(element: Element): Size {
  const { width, height } = element.getBoundingClientRect()
  return { width, height }
}

export function get_document_scroll(): Vec2 {
  const { scrollLeft, scrollTop } = document.scrollingElement ?? document.body
  return [window.pageXOffset || scrollLeft, window.pageYOffset || scrollTop]
}

export const get_viewport_page_offset = ({ body, documentElement: root }: Document): Vec2 => [
  body.scrollLeft || root.scrollLeft,
  body.scrollTop || root.scrollTop,
]

/** The size of what one sees: the body of a page that scrolls is higher. */
export function get_viewport_size(): Size {
  const { clientWidth, clientHeight } = document.scrollingElement ?? document.body
  return { width: clientWidth, height: clientHeight }
}

/** Where a layer may lie that doesn't scroll with the page. */
export function get_viewport_bbox(): Box {
  const { width, height } = get_viewport_size()
  return { left: 0, top: 0, right: width, bottom: height }
}

/** In right-to-left pages a menu lies to the left of its anchor. */
export function adjust_bboxes_for_rtl(viewport: Box, anchor: Box, { width }: Size): void {
  for (const box of [viewport, anchor]) {
    box.left += width
    box.right += width
  }
}
