/*
 * Draws a small clock whose face grows with its texts. set_time and set_unit write through #write,
 * which calls redraw_background only when a width has changed. The base class handles dragging and
 * the grip, and the constructor passes the ends of both on to the stage's events. It keeps no time
 * itself, and it starts hidden.
 */
import { Container, type FederatedPointerEvent, Graphics, Text } from 'pixi.js'

import { valueToText } from '#base/values.ts'
import type { StageApp } from '#stage/stageApp.ts'
import type { StageEvents } from '#stage/stageEvents.ts'

import { setDropShadow } from '../dropShadow.ts'
import { TIMER_TIME_TEXT_STYLE, TIMER_UNIT_TEXT_STYLE } from '../textStyles.ts'
import { ResizableWidget } from './resizableWidget.ts'

/**
 * Longer texts are cut to this many characters, and the dots come on top, so at most 503 are
 * shown.
 */
const MAX_TIME_LENGTH = 500
const SHADOW = { color: 0x000000, alpha: 0.15, blur: 1, distance: 1, angle: 0 }

/** Shows a time on a small clock. Whoever drives it sets the text. */
export class TimerMonitor extends ResizableWidget {
  readonly time = new Text({ text: '0.00', style: TIMER_TIME_TEXT_STYLE })
  readonly unit = new Text({ text: '秒', style: TIMER_UNIT_TEXT_STYLE })
  readonly background = new Container()
  readonly #face = new Graphics()

  constructor(parent: Container, app: StageApp, events: StageEvents) {
    super('timer', parent, app, events)
    this.background.addChild(this.#face, this.time, this.unit)
    this.container.addChild(this.background, this.scale_btn)
    // Has to come before redraw_background, which places the grip by this part.
    this.set_resizable_part(this.background)
    setDropShadow(this.background, app, SHADOW)
    this.redraw_background()
    this.add_listener('drag_end', () =>
      events.fire('timer:drag_end', { position: this.get_position() }),
    )
    // The base class sends the horizontal scale, and only when the grip is really released, not
    // when the drag is broken off.
    this.add_resizable_event_listener('scale_btn_drag_end', (scale: number) =>
      events.fire('timer_scale_btn:drag_end', scale),
    )
    this.set_visible(false)
  }

  set_time(time: unknown): void {
    const text = valueToText(time)
    const isLong = text.length > MAX_TIME_LENGTH
    this.#write(this.time, isLong ? text.slice(0, MAX_TIME_LENGTH) + '...' : text)
  }

  set_unit(unit: unknown): void {
    this.#write(this.unit, valueToText(unit))
  }

  /**
   * Lays everything out from the measured texts. A time 40 wide and 24 high with a unit 14 wide
   * gives a face of 86 by 50. Later shapes cover earlier ones: the two outlines lie under the
   * face, and the white field hides the middle of the red stripes. The grip comes last, as it
   * depends on the new size.
   */
  redraw_background(): void {
    const { width, height } = this.time
    const contentWidth = width + this.unit.width
    const faceWidth = contentWidth + 32
    const faceHeight = height + 26
    const middle = faceWidth / 2
    this.time.position.set(16, 13)
    this.unit.position.set(19 + width, 21)
    this.#face
      .clear()
      .roundRect(-2, -2, faceWidth + 4, faceHeight + 4, 20)
      .fill(0xffffff)
      .roundRect(-1, -1, faceWidth + 2, faceHeight + 2, 20)
      .fill(0xf9af4b)
      .roundRect(0, 0, faceWidth, faceHeight, 20)
      .fill(0xfbcf58)
      .roundRect(middle - 35, -3, 70, 2, 1)
      .fill(0xf9af4b)
      .roundRect(middle - 40, faceHeight + 1, 25, 2, 1)
      .roundRect(middle + 15, faceHeight + 1, 25, 2, 1)
      .fill(0x5a2727)
      .rect(0, 24, faceWidth, 3)
      .rect(0, 30, faceWidth, 3)
      .rect(0, 36, faceWidth, 3)
      .fill(0xff6b5f)
      .roundRect(8, 8, contentWidth + 16, height + 10, 11)
      .fill(0xffffff)
    this.set_scale_btn_position()
  }

  set_position_x(x: number): void {
    this.container.x = x
  }

  /** In stage coordinates. */
  set_position_y(y: number): void {
    // The stage's y grows upwards and the container's downwards, so 100 becomes -100.
    this.container.y = 0 - y
  }

  set_scale(scale: number): void {
    // The grip is not inside the background, so it keeps its own size and has to be moved after
    // each scaling.
    this.background.scale.set(scale)
    this.set_scale_btn_position()
  }

  protected resize(event: FederatedPointerEvent): void {
    this.scale_to_pointer(event)
  }

  #write(part: Text, text: string): void {
    // The old width has to be read before the text changes. An equally wide text needs no new
    // face, which spares the drawing on many ticks.
    const { width } = part
    part.text = text
    if (part.width !== width) this.redraw_background()
  }
}
