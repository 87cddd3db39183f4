/*
 * Turns drags of a thumb into moves of a text the other way, in proportion to what the window
 * hides. The text has to be handed over by drawing the bar before a drag can have any effect;
 * drawing again ends a running drag and starts at the top. The text stays a sibling of the bar, so
 * destroying the bar leaves it alone.
 */
import { Container, type FederatedPointerEvent, Graphics, type Text } from 'pixi.js'

import { clamp_range } from '#stage/geometry.ts'
import { followPointer, type PointerDrag } from '#stage/pointerDrag.ts'
import type { StageApp } from '#stage/stageApp.ts'

/** Between the text's right edge and the bar. */
const SCROLL_BAR_MARGIN = 6
/** A finger finds it however long the text is. */
const MIN_THUMB_LENGTH = 24

/** Moves a text that is taller than the window in which it shows. */
export class StageScrollbar {
  readonly app: StageApp
  /** Called after each move of the text. */
  on_scroll: (() => void) | undefined
  readonly container = new Container({ label: 'scrollbar' })
  readonly scrollbar_btn = new Graphics({ eventMode: 'static' })
  readonly #track = new Graphics()
  #textArea: Text | undefined
  /** The text's y while its first line shows. */
  #startPosition = 0
  #windowHeight = 0
  #width = 0
  #drag: PointerDrag | undefined

  constructor(app: StageApp) {
    this.app = app
    this.container.addChild(this.#track, this.scrollbar_btn)
    this.scrollbar_btn.on('mousedown', this.#press).on('touchstart', this.#press)
  }

  /** Lies beside the text from now on, in the same parent. */
  draw_scroll_bar(text_area: Text, start_position: number, window_height: number, width: number) {
    this.#stopDrag()
    this.#textArea = text_area
    this.#startPosition = start_position
    this.#windowHeight = window_height
    this.#width = width
    // The shape is drawn at the start position already, so y counts only how far the thumb has
    // moved from there.
    this.scrollbar_btn.y = 0
    this.draw_scroll_area()
    this.draw_scroll_btn()
    text_area.parent?.addChild(this.container)
  }

  draw_scroll_area(): void {
    this.#draw(this.#track, this.#windowHeight, 0xe0e0e0)
  }

  draw_scroll_btn(): void {
    this.#draw(this.scrollbar_btn, this.#thumbLength(), 0xcdcdcd)
  }

  destroy(): void {
    this.#stopDrag()
    this.container.destroy({ children: true })
  }

  #draw(shape: Graphics, length: number, color: number): void {
    shape.clear()
    if (!this.#textArea) return
    // Holds for a text whose x is its left edge.
    const left = this.#textArea.x + this.#textArea.width + SCROLL_BAR_MARGIN
    const width = this.#width
    shape.roundRect(left, this.#startPosition, width, length, width / 2).fill(color)
  }

  #thumbLength(): number {
    const window = this.#windowHeight
    const part = this.#textArea ? window / this.#textArea.height : 1
    // A window of 200 on a text of 800 gives 50; on 2000 it would be 20, so 24 is taken. A text
    // shorter than the window gets a thumb that fills the track.
    return Math.min(window, Math.max(window * part, MIN_THUMB_LENGTH))
  }

  readonly #press = (press: FederatedPointerEvent) => {
    // Otherwise a draggable node around the bar would hear the press and move along.
    press.stopPropagation()
    this.#stopDrag()
    const pointerY = (event: FederatedPointerEvent) => event.getLocalPosition(this.container).y
    let before = pointerY(press)
    this.#drag = followPointer(press, {
      id: this.container.label,
      events: this.app.events,
      on_move: (move) => {
        const now = pointerY(move)
        this.#moveBy(now - before)
        before = now
      },
      on_end: () => this.#stopDrag(),
    })
  }

  #moveBy(distance: number): void {
    const text = this.#textArea
    const range = this.#windowHeight - this.#thumbLength()
    // Without room to move, the division below would be 0 / 0 and the text's place NaN.
    if (!text || !range) return
    const thumb = this.scrollbar_btn
    thumb.y = clamp_range(0, range, thumb.y + distance)
    // Window 200, text 800, thumb 50: the range is 150, so a thumb at 75 lifts the text by half of
    // the hidden 600, that is 300.
    text.y = this.#startPosition - (thumb.y / range) * (text.height - this.#windowHeight)
    this.on_scroll?.()
    this.app.render()
  }

  #stopDrag(): void {
    this.#drag?.stop()
    this.#drag = undefined
  }
}
