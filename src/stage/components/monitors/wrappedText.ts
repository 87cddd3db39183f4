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
  #wrapWidth = Infinity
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

  #fit(line: string): string {
    if (this.#widthOf(line) <= this.#wrapWidth) return line
    const room = this.#wrapWidth - this.#widthOf(ELLIPSIS)
    let start = ''
    for (const character of line) {
      if (this.#widthOf(start + character) > room) break
      start += character
    }
    return start + ELLIPSIS
  }

  #widthOf(text: string): number {
    return CanvasTextMetrics.measureText(text, this.text.style).width
  }
}
