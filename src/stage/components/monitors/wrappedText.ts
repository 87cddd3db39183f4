import { CanvasTextMetrics, Text, type TextStyleOptions } from 'pixi.js'

const ELLIPSIS = '...'

interface Content {
  text?: string
  wrap_width?: number
}

/** One line that ends in "..." where it is too long. */
export class WrappedText {
  readonly text: Text
  #content = ''
  #wrapWidth = 0
  #isWrapped = false

  constructor(style: TextStyleOptions) {
    this.text = new Text({ style })
  }

  /** Tells whether anything is new. */
  update_content({ text = this.#content, wrap_width = this.#wrapWidth }: Content): boolean {
    if (text === this.#content && wrap_width === this.#wrapWidth) return false
    this.#content = text
    this.#wrapWidth = wrap_width
    const line = text.replace(/[\r\n]+/g, ' ')
    const shown = this.#fit(line)
    this.#isWrapped = shown !== line
    this.text.text = shown
    return true
  }

  get_is_wrapped(): boolean {
    return this.#isWrapped
  }

  get_full_text(): string {
    return this.#content
  }

  /** Measures no more than what shows: the whole may be a million characters long. */
  #fit(line: string): string {
    const room = this.#wrapWidth - this.#widthOf(ELLIPSIS)
    let start = ''
    let cut = ''
    for (const character of line) {
      start += character
      const width = this.#widthOf(start)
      if (width > this.#wrapWidth) return cut + ELLIPSIS
      if (width <= room) cut = start
    }
    return line
  }

  #widthOf(text: string): number {
    return CanvasTextMetrics.measureText(text, this.text.style).width
  }
}
