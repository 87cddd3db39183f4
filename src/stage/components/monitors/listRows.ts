/*
 * Shows a window of a few rows, all of one height, over a list of values. repaint fits the number
 * of rows to the height, and update_item_values fills them from value_idx on. A drag of the rows
 * or of the scrollbar ends in #scroll_to, which moves value_idx, fetches the values anew through
 * get_values and asks for a render. The owner supplies those values, the render and the hold that
 * leads a pointer. Until repaint has run there are no rows to fill.
 */
import {
  CanvasSource,
  CanvasTextMetrics,
  Container,
  type FederatedPointerEvent,
  Graphics,
  Sprite,
  Text,
  TextStyle,
  Texture,
} from 'pixi.js'

import { valueToText } from '#base/values.ts'
import { clamp_range, type Size } from '#stage/geometry.ts'
import { ListItemShade } from '#stage/stageTypes.ts'
import { findTexture, keepTexture } from '#stage/textures/textureCache.ts'

import { LIST_INDEX_TEXT_STYLE, LIST_VALUE_TEXT_STYLE } from '../textStyles.ts'
import type { Hold } from './resizableWidget.ts'
import { WrappedText } from './wrappedText.ts'

export const ROW_HEIGHT = 45

const ORDER_LEFT = 5
const VALUE_GAP = 15
const FREE_AT_RIGHT = 45
const SCROLLBAR_WIDTH = 5
const SCROLLBAR_LENGTH = 112

interface RowsOptions {
  get_values: () => readonly unknown[]
  /** Lets the pointer of a press lead the rows; false while one leads something else. */
  hold: (press: FederatedPointerEvent, hold: Hold) => boolean
  render: () => void
}

/** As many values as there is room for, and a scrollbar to reach the others. */
export class ItemsListView {
  readonly container = new Container()
  readonly scrollbar = new Graphics({ eventMode: 'static' })
  /** Of the value in the first row. */
  value_idx = 0
  /**
   * Kept from the last update, so that #scroll_to can bound an index before it fetches the values.
   */
  value_length = 0
  scroll_range = 0
  /** How far the scrollbar goes for each value. */
  scroll_step = 0
  readonly #options: RowsOptions
  /**
   * With "none" the rows catch no pointer events themselves; a drag of them starts when the owner
   * calls hold_rows.
   */
  readonly #rows = new Container({ eventMode: 'none' })
  readonly #items: ListItem[] = []
  #width = 0
  #isScrollbarHeld = false

  constructor(options: RowsOptions) {
    this.#options = options
    this.scrollbar
      .roundRect(0, 10, SCROLLBAR_WIDTH, SCROLLBAR_LENGTH, SCROLLBAR_WIDTH / 2)
      .fill({ color: 0xa3aebf, alpha: 0.3 })
    this.container.addChild(this.#rows, this.scrollbar)
    const holdBar = (press: FederatedPointerEvent) => this.#hold_scrollbar(press)
    this.scrollbar.on('mousedown', holdBar).on('touchstart', holdBar)
  }

  /** Takes the whole body, which is some rows high. */
  repaint({ width, height }: Size, values: readonly unknown[]): void {
    this.#width = width
    this.scrollbar.x = width - 2 * SCROLLBAR_WIDTH
    // The bar is drawn 10 below its own origin, so at the end of its range it stops 28 above the
    // bottom. A height of 360 gives a range of 210.
    this.scroll_range = height - SCROLLBAR_LENGTH - 38
    const count = Math.round(height / ROW_HEIGHT)
    // Surplus rows are destroyed and the remaining ones reused; a height of 360 keeps 8. Shades
    // follow the row, not the value, so they stay put while values scroll.
    for (const item of this.#items.splice(count)) item.destroy()
    for (let row = this.#items.length; row < count; row++) {
      const item = new ListItem(row % 2 ? ListItemShade.DEEP : ListItemShade.LIGHT)
      item.container.y = row * ROW_HEIGHT
      this.#rows.addChild(item.container)
      this.#items.push(item)
    }
    this.update_item_values(values)
  }

  /** No row stays empty while there are values above the first one. */
  update_item_values(values: readonly unknown[]): void {
    const count = this.#items.length
    const hidden = Math.max(0, values.length - count)
    this.value_length = values.length
    // A list that became shorter pulls the window back to its last full page: with 20 values in 8
    // rows, value_idx is at most 12. This has to come before the order numbers are worked out.
    this.value_idx = Math.min(this.value_idx, hidden)
    const lastOrder = Math.min(this.value_idx + count, values.length)
    // The largest number on show sets the column width for all rows, so the values line up.
    const order_width = measure_list_item_text(String(lastOrder)).width
    this.#items.forEach((item, row) => {
      const index = this.value_idx + row
      item.set_text_visible(index < values.length)
      // A row without a value keeps its background, which still has to follow the width.
      if (index >= values.length) return item.set_width(this.#width)
      const value = valueToText(values[index])
      item.update_content({ order: index + 1, value, order_width, width: this.#width })
    })
    this.scrollbar.visible = hidden > 0
    // 12 hidden values over a range of 210 give 17.5 for each. A step of 0 stands for nothing to
    // scroll, or no room to do it.
    this.scroll_step = hidden ? Math.max(0, this.scroll_range / hidden) : 0
    // While the bar is held it follows the pointer smoothly; setting it here would make it jump to
    // the exact place of the first row.
    if (!this.#isScrollbarHeld) this.scrollbar.y = this.value_idx * this.scroll_step
  }

  /** Values that all fit leave the press to the monitor. */
  hold_rows(press: FederatedPointerEvent): void {
    if (!this.scrollbar.visible) return
    let start = this.#y_of(press)
    const on_move = (move: FederatedPointerEvent) => {
      const y = this.#y_of(move)
      const rows = Math.trunc((y - start) / ROW_HEIGHT)
      // The start moves on only after a scroll, so small moves add up until they reach a row's
      // height. Dragging down by 50 goes back one value.
      if (this.#scroll_to(this.value_idx - rows)) start = y
    }
    this.#options.hold(press, { on_move })
  }

  #hold_scrollbar(press: FederatedPointerEvent): void {
    let before = this.#y_of(press)
    const on_move = (move: FederatedPointerEvent) => {
      const y = this.#y_of(move)
      this.scrollbar.y = clamp_range(0, this.scroll_range, this.scrollbar.y + y - before)
      before = y
      // The list may have become short meanwhile.
      if (this.scroll_step) this.#scroll_to(Math.round(this.scrollbar.y / this.scroll_step))
      this.#options.render()
    }
    const on_end = () => {
      this.#isScrollbarHeld = false
    }
    // The flag is set only when the hold is granted, because only then will on_end come to clear
    // it.
    if (this.#options.hold(press, { on_move, on_end })) this.#isScrollbarHeld = true
  }

  #scroll_to(index: number): boolean {
    const target = clamp_range(0, Math.max(0, this.value_length - 1), index)
    if (target === this.value_idx) return false
    this.value_idx = target
    // This may lower value_idx further, since the bound above is the last value and not the last
    // full page.
    this.update_item_values(this.#options.get_values())
    this.#options.render()
    return true
  }

  #y_of(event: FederatedPointerEvent): number {
    return event.getLocalPosition(this.container).y
  }
}

interface RowContent {
  order: number
  value: string
  order_width: number
  width: number
}

/** One row: the number of a value, and the value. */
class ListItem {
  readonly container = new Container()
  readonly #background: Sprite
  readonly #order = new Text({ style: LIST_INDEX_TEXT_STYLE, x: ORDER_LEFT })
  readonly #value = new WrappedText(LIST_VALUE_TEXT_STYLE)

  constructor(shade: ListItemShade) {
    this.#background = new Sprite(generate_item_texture(shade))
    this.container.addChild(this.#background, this.#order, this.#value.text)
  }

  update_content({ order, value, order_width, width }: RowContent): void {
    this.set_width(width)
    this.#order.text = String(order)
    // The value begins at 20 + order_width. With a width of 200 and an order_width of 20 it gets
    // 125, runs from 40 to 165 at most, and stays clear of the scrollbar at 190.
    const wrap_width = width - 2 * ORDER_LEFT - FREE_AT_RIGHT - order_width
    this.#value.update_content({ text: value, wrap_width })
    const { text } = this.#value
    text.position.set(ORDER_LEFT + VALUE_GAP + order_width, (ROW_HEIGHT - text.height) / 2)
    this.#order.y = text.y
  }

  set_width(width: number): void {
    this.#background.width = width
  }

  set_text_visible(visible: boolean): void {
    this.#order.visible = visible
    this.#value.text.visible = visible
  }

  destroy(): void {
    // Children go too, but without the texture option the background's texture survives, which
    // other rows still use.
    this.container.destroy({ children: true })
  }
}

let rowStyle: TextStyle | undefined

function measure_list_item_text(text: string): Size {
  // Made at the first measurement and then reused for every list.
  rowStyle ??= new TextStyle(LIST_VALUE_TEXT_STYLE)
  const { width, height } = CanvasTextMetrics.measureText(text, rowStyle)
  return { width, height }
}

const SHADE_COLOURS = { [ListItemShade.LIGHT]: '#ffffff', [ListItemShade.DEEP]: '#f4f5f7' }

/** All lists of the page share the two. */
function generate_item_texture(shade: ListItemShade): Texture {
  const known = findTexture(shade)
  if (known) return known
  const canvas = document.createElement('canvas')
  // One plain colour, so the sprite can be stretched to any row width.
  canvas.width = 170
  canvas.height = ROW_HEIGHT
  const context = canvas.getContext('2d')!
  context.fillStyle = SHADE_COLOURS[shade]
  context.fillRect(0, 0, canvas.width, canvas.height)
  const texture = new Texture({ source: new CanvasSource({ resource: canvas }) })
  keepTexture(shade, texture)
  return texture
}
