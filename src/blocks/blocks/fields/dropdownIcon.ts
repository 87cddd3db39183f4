import { clone_node, create_svg_element, get_num_g } from '#blocks/core/util/dom.ts'

import type { DropdownOptionIcon } from './dropdownOptions.ts'

const ICON_SIZE = 16

/** The icon of an option, as a drawing of its own. */
export function create_icon(icon: DropdownOptionIcon): SVGSVGElement {
  const content = create_icon_content(icon.src)
  const size_of = (name: 'width' | 'height') =>
    icon[name] ?? (parseFloat(content.getAttribute(name) ?? '') || ICON_SIZE)
  const size = { width: size_of('width'), height: size_of('height') }
  const drawing = create_svg_element('svg', size)
  if (typeof icon.src === 'string') {
    for (const name of ['width', 'height']) content.setAttribute(name, '100%')
  }
  drawing.append(content)
  return drawing
}
function create_icon_content(src: DropdownOptionIcon['src']): SVGElement {
  if (typeof src === 'number') return get_num_g(src)
  return typeof src === 'string'
    ? create_svg_element('image', { 'xlink:href': src })
    : clone_node(src, true)
}
