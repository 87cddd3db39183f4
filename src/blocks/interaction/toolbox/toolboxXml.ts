import type { Theme } from '../../blocks/theme/theme.ts'
import type { ToolboxNodeConfig } from './nodeConfig.ts'

/** Tells what one category of a toolbox written as XML is like. */
export function read_category(category: Element, theme: Theme): ToolboxNodeConfig {
  const read = (name: string) => category.getAttribute(name)
  const name = read('name')
  if (name === null) throw new Error('Child node does not have name.')
  const color = read('color')
  return {
    name,
    text: read('text'),
    color: color && String(theme.get_color(color)?.fill ?? color),
    secondary_color: read('flyout_background'),
    element: {
      unselected_classname: read('element_classname'),
      disabled_classname: read('element_disabled_classname'),
      selected_classname: read('element_classname_selected'),
      style: read('element_style'),
      selected_style: read('element_selected_style'),
    },
    icon: {
      style: read('icon'),
      selected_style: read('selected_icon'),
      html: read('icon_html'),
      selected_html: read('icon_selected_html'),
    },
    blocks: category.children.length > 0 ? read_blocks(category) : read('custom'),
  }
}

function read_blocks(category: Element): Element[] {
  const blocks: Element[] = []
  for (const child of category.children) {
    const tag = child.tagName.toUpperCase()
    const gap = child.getAttribute('gap')
    if (['BLOCK', 'SHADOW', 'LABEL', 'BUTTON'].includes(tag)) blocks.push(child)
    else if (tag === 'SEP' && gap !== null) blocks[blocks.length - 1]?.setAttribute('gap', gap)
  }
  return blocks
}
