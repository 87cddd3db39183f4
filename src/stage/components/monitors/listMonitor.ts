/*
 * Draws a list as a coloured panel with a header, a body of rows and a grip for resizing. Size is
 * the state that ties it together: #grow_by turns an offset into body_size, and repaint compares
 * that with the size painted last and redraws only what differs. New values come in through
 * update_values, which passes them straight to the rows unless the list has just become empty or
 * stopped being so. In that case the size is worked out again and everything is painted.
 */
import { Container, type FederatedPointerEvent, Graphics, Sprite, Text } from 'pixi.js'

import { valueToText } from '#base/values.ts'
import type { Point, Size } from '#stage/geometry.ts'
import type { StageApp } from '#stage/stageApp.ts'
import type { StageData } from '#stage/stageData.ts'
import type { StageEvents } from '#stage/stageEvents.ts'
import { DataWidgetType, ListStatus } from '#stage/stageTypes.ts'

import { onButtonPress } from '../dialogs/dialogButton.ts'
import { LIST_EMPTY_TEXT_STYLE } from '../textStyles.ts'
import { ListHeader } from './listHeader.ts'
import { ItemsListView, ROW_HEIGHT } from './listRows.ts'
import { ResizableWidget } from './resizableWidget.ts'

export interface ListMonitorOptions {
  /**
   * Called again whenever values are needed and not handed in, so it has to return the list as it
   * is at that moment.
   */
  get_values: () => readonly unknown[]
  title: unknown
  prefix?: unknown
  title_icon_texture_id?: string
  export_icon_texture_id?: string
  /** In stage coordinates. */
  position?: Point
  bg_color?: number
  /** By how much the body is larger than at least. */
  offset?: Point
}

const MIN_ROWS = 4
/**
 * Of the body alone. The background adds the padding on both sides and the header's height.
 */
const MIN_SIZE: Size = { width: 170, height: MIN_ROWS * ROW_HEIGHT }
const PADDING = 8
const HEADER_HEIGHT = 50
const HEADER_TOP = 12
const EXPORT_ICON_SIZE = 24
/** At the least size. */
const SCALE_BTN_POSITION: Point = { x: 163, y: 215 }

/** Shows the values of a list. The grip gives it room for more of them. */
export class ListMonitor extends ResizableWidget {
  readonly type = DataWidgetType.LIST
  readonly data: StageData
  readonly background = new Graphics()
  readonly header = new ListHeader(MIN_SIZE.width - 4 * PADDING)
  readonly body = new Container({ eventMode: 'static', x: PADDING, y: PADDING + HEADER_HEIGHT })
  readonly blank_text = new Text({
    text: '空',
    style: LIST_EMPTY_TEXT_STYLE,
    anchor: { x: 0.5, y: 0 },
  })
  export_icon: Sprite | undefined
  status: ListStatus = ListStatus.BLANK
  /**
   * Replaced by a new object on each change and never altered in place, so MIN_SIZE and
   * #paintedSize can share it.
   */
  body_size = MIN_SIZE
  offset: Point = { x: 0, y: 0 }
  bg_color = 0xffad48
  protected override readonly resize_interval_ms = 50
  readonly #getValues: () => readonly unknown[]
  readonly #rows: ItemsListView
  readonly #field = new Graphics()
  readonly #mask = new Graphics()
  /** What was painted last. */
  #paintedSize: Size = { width: 0, height: 0 }

  constructor(
    id: string,
    parent: Container,
    app: StageApp,
    events: StageEvents,
    data: StageData,
    options: ListMonitorOptions,
  ) {
    super(id, parent, app, events)
    this.data = data
    this.#getValues = options.get_values
    this.#rows = new ItemsListView({
      get_values: options.get_values,
      hold: (press, hold) => this.hold(press, hold),
      render: () => app.render(),
    })
    const { background, body, header, scale_btn } = this
    this.blank_text.y = 10
    header.container.y = HEADER_TOP
    body.addChild(this.#field, this.#rows.container, this.blank_text, this.#mask)
    // Cuts off what reaches beyond the rounded body. The mask is a child of the body, so it moves
    // along with it.
    body.mask = this.#mask
    this.container.addChild(background, body, header.container, scale_btn)
    this.set_resizable_part(background)
    const press = (event: FederatedPointerEvent) => {
      // An empty list has no rows to hold.
      if (this.status === ListStatus.NON_BLANK) this.#rows.hold_rows(event)
    }
    body.on('mousedown', press).on('touchstart', press)
    this.add_listener('drag_end', () =>
      events.fire('list:drag_end', { target_id: id, data: { position: this.get_position() } }),
    )
    this.add_resizable_event_listener('scale_btn_drag_end', () =>
      events.fire('list_scale_btn:drag_end', { target_id: id, data: { offset: this.offset } }),
    )
    this.#take(options)
  }

  /** Call it when the list has changed. */
  update_values(values = this.#getValues()): void {
    const status = values.length ? ListStatus.NON_BLANK : ListStatus.BLANK
    // With the same status the size can't have changed, so the rows alone take the new values, and
    // an empty list has nothing to do.
    if (status === this.status) {
      if (status === ListStatus.NON_BLANK) this.#rows.update_item_values(values)
      return
    }
    this.status = status
    // Makes repaint see a new size even if the body keeps its own. Without it the switch between
    // the blank text and the rows could be left out.
    this.#paintedSize = { width: 0, height: 0 }
    const { width, height } = this.body_size
    // The rule for the height depends on the status, so a height that an empty body was free to
    // have is now cut to whole rows.
    this.#grow_by({ x: width - MIN_SIZE.width, y: height - MIN_SIZE.height })
    this.repaint(values)
  }

  set_title(title: unknown): void {
    if (this.header.set_title(valueToText(title))) this.update_header_style()
  }

  set_title_prefix(prefix: unknown): void {
    if (this.header.set_prefix(valueToText(prefix))) this.update_header_style()
  }

  set_title_icon(texture_id: string): void {
    const texture = this.data.get_texture(texture_id)
    if (texture && this.header.set_icon_texture(texture)) this.update_header_style()
  }

  /** What an empty list shows. */
  set_blank_text(text: unknown): void {
    this.blank_text.text = valueToText(text)
  }

  set_bg_color(color: number): void {
    this.bg_color = color
    this.draw_background()
  }

  set_export_icon(texture_id: string): void {
    const texture = this.data.get_texture(texture_id)
    if (!texture) return
    if (this.export_icon) {
      // Only the picture changes on later calls, so the press handler is added just once.
      this.export_icon.texture = texture
      return
    }
    const size = { width: EXPORT_ICON_SIZE, height: EXPORT_ICON_SIZE }
    this.export_icon = new Sprite({ texture, y: HEADER_TOP, cursor: 'pointer', ...size })
    onButtonPress(this.export_icon, () =>
      this.events.fire('list_export_icon:selected', { target_id: this.id }),
    )
    this.container.addChild(this.export_icon)
    this.update_export_icon_position()
  }

  set_export_icon_visible(visible: boolean): void {
    if (this.export_icon) this.export_icon.visible = visible
  }

  set_offset(offset: Point): void {
    this.#grow_by(offset)
    this.repaint()
  }

  /** Draws what a new size changes. */
  repaint(values = this.#getValues()): void {
    const { width, height } = this.body_size
    const painted = this.#paintedSize
    // While the grip is dragged, many steps end at the same whole number of rows and need no
    // painting.
    if (width === painted.width && height === painted.height) return
    this.#paintedSize = this.body_size
    this.draw_background()
    this.update_scale_btn_position()
    for (const shape of [this.#field, this.#mask]) {
      shape.clear().roundRect(0, 0, width, height, 10).fill(0xffffff)
    }
    // Header, export icon and blank text depend on the width alone. At the first paint the old
    // width is 0, so they are placed then too.
    if (width !== painted.width) {
      this.update_header_style()
      this.update_export_icon_position()
      this.blank_text.x = width / 2
    }
    const isBlank = this.status === ListStatus.BLANK
    this.blank_text.visible = isBlank
    this.#rows.container.visible = !isBlank
    if (!isBlank) this.#rows.repaint(this.body_size, values)
  }

  draw_background(): void {
    const { width, height } = this.body_size
    this.background
      .clear()
      .roundRect(0, 0, width + 2 * PADDING, height + 2 * PADDING + HEADER_HEIGHT, 20)
      .fill(this.bg_color)
      .stroke({ color: 0xcccccc, width: 2 })
  }

  update_scale_btn_position(): void {
    const { width, height } = this.body_size
    // Taken from the body as painted, so after the rounding to rows the grip sits at the real
    // corner and not at the pointer.
    this.offset = { x: width - MIN_SIZE.width, y: height - MIN_SIZE.height }
    const { x, y } = SCALE_BTN_POSITION
    this.scale_btn.position.set(x + this.offset.x, y + this.offset.y)
  }

  /** In the middle above the body. */
  update_header_style(): void {
    const { width } = this.body_size
    const { container } = this.header
    // Has to come before the centring, because it can change the container's width. With a body
    // 170 wide and a header 100 wide, x is (170 + 16 - 100) / 2 = 43.
    this.header.set_text_max_width(width - 4 * PADDING)
    container.x = (width + 2 * PADDING - container.width) / 2
  }

  update_export_icon_position(): void {
    if (this.export_icon) this.export_icon.x = this.body_size.width - 14
  }

  protected resize(event: FederatedPointerEvent): void {
    const { x, y } = event.getLocalPosition(this.container)
    // Measured from the grip's place at the least size and held at 0 or more, so the body can't be
    // dragged smaller than MIN_SIZE. A pointer at (203, 200) gives an offset of (40, 0).
    this.set_offset({
      x: Math.max(0, x - SCALE_BTN_POSITION.x),
      y: Math.max(0, y - SCALE_BTN_POSITION.y),
    })
    this.app.render()
  }

  #take(options: ListMonitorOptions): void {
    const { title, prefix, title_icon_texture_id, export_icon_texture_id } = options
    const { position, bg_color, offset } = options
    this.set_title(title)
    this.set_title_prefix(prefix)
    if (title_icon_texture_id) this.set_title_icon(title_icon_texture_id)
    if (export_icon_texture_id) this.set_export_icon(export_icon_texture_id)
    if (position) this.set_position(position.x, position.y)
    // Set without drawing, because the first repaint below paints the background anyway.
    if (bg_color !== undefined) this.bg_color = bg_color
    if (offset) this.#grow_by(offset)
    // Paints only if there are values: the status starts as BLANK, so an empty list counts as
    // unchanged and needs the repaint that follows.
    this.update_values()
    if (this.status === ListStatus.BLANK) this.repaint()
  }

  /** Values have whole rows, an empty body any height. */
  #grow_by(offset: Point): void {
    this.offset = offset
    const isBlank = this.status === ListStatus.BLANK
    // Rounds down to full rows. If a row were 40 high, an offset of 100 would give floor(2.5) * 40
    // = 80, while an empty body would grow by all 100.
    const growth = isBlank ? offset.y : Math.floor(offset.y / ROW_HEIGHT) * ROW_HEIGHT
    this.body_size = { width: MIN_SIZE.width + offset.x, height: MIN_SIZE.height + growth }
  }
}
