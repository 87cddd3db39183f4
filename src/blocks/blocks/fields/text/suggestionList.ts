import { BLOCKS_LAYER } from '#blocks/core/constants.ts'
import { create_dom } from '#blocks/core/util/dom.ts'

import { position_dropdown } from '../dropdownPlace.ts'
import type { FieldTextInput } from './fieldTextInput.ts'

/** Values to choose from, below the editor of a field. */
export class SuggestionList {
  readonly menu: HTMLElement
  readonly menu_items: HTMLElement[]

  constructor(field: FieldTextInput, values: string[], choose: (value: string) => void) {
    this.menu_items = values.map((value) => {
      const item = create_dom('div', 'menu-item', value)
      item.dataset.value = value
      item.tabIndex = -1
      Object.assign(item.style, { outline: 'none', minWidth: '172px' })
      item.classList.toggle('menu_item_selected', value === field.get_value())
      item.addEventListener('click', () => choose(value))
      return item
    })
    const wrapper = create_dom('div', ['menu-wrapper', 'tamberDropdownMenu'], this.menu_items)
    this.menu = create_dom('div', ['tamberWidgetDiv', BLOCKS_LAYER], wrapper)
    document.body.append(this.menu)
    Object.assign(this.menu.style, { position: 'fixed', display: 'block' })
    const [left, top] = position_dropdown(wrapper, field)
    Object.assign(this.menu.style, { left: `${left}px`, top: `${top}px` })
  }

  /** Marks the item with the value, and scrolls to it. */
  highlight(value: string): void {
    for (const item of this.menu_items) {
      const isMatch = item.dataset.value === value
      item.classList.toggle('menu-item-hover', isMatch)
      if (isMatch) scroll_into_view(item)
    }
  }
  close(): void {
    this.menu.remove()
  }
}

function scroll_into_view(item: HTMLElement): void {
  const list = item.parentElement
  if (!list) return
  const [own, visible] = [item.getBoundingClientRect(), list.getBoundingClientRect()]
  const isAbove = own.top < visible.top
  if (!isAbove && own.bottom <= visible.bottom) return
  requestAnimationFrame(() => {
    item.scrollIntoView(isAbove)
    list.classList.add('scroll-smooth')
  })
}
