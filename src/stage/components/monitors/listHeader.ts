import { Container, Sprite, type Texture } from 'pixi.js'

import { LIST_PREFIX_TEXT_STYLE, LIST_TITLE_TEXT_STYLE } from '../textStyles.ts'
import { WrappedText } from './wrappedText.ts'

const ICON_SIZE = 20
/** Of the texts, after an icon. */
const TEXT_OFFSET = 25

/** The line above a list: icon, prefix and title. */
export class ListHeader {
  readonly container = new Container()
  readonly title = new WrappedText(LIST_TITLE_TEXT_STYLE)
  readonly prefix = new WrappedText(LIST_PREFIX_TEXT_STYLE)
  #icon: Sprite | undefined
  #width: number

  constructor(width: number) {
    this.#width = width
    this.container.addChild(this.prefix.text, this.title.text)
  }

  /** Tells whether it is new. */
  set_title(text: string): boolean {
    const isNew = this.title.update_content({ text })
    if (isNew) this.wrap_prefix_and_title()
    return isNew
  }

  /** Tells whether it is new. */
  set_prefix(text: string): boolean {
    const isNew = this.prefix.update_content({ text })
    if (isNew) this.wrap_prefix_and_title()
    return isNew
  }

  /** For the icon and the texts together. */
  set_text_max_width(width: number): void {
    if (width === this.#width) return
    this.#width = width
    this.wrap_prefix_and_title()
  }

  /** Tells whether it is the first one, which moves the texts. */
  set_icon_texture(texture: Texture): boolean {
    if (this.#icon) {
      this.#icon.texture = texture
      return false
    }
    this.#icon = new Sprite({ texture, x: -2, y: 5, width: ICON_SIZE, height: ICON_SIZE })
    this.container.addChild(this.#icon)
    this.wrap_prefix_and_title()
    return true
  }

  /** The title gets the room that the prefix leaves; none beside a prefix that is cut. */
  wrap_prefix_and_title(): void {
    const { prefix, title } = this
    let left = this.#icon ? TEXT_OFFSET : 0
    let room = this.#width - left
    prefix.text.visible = prefix.get_full_text() !== ''
    if (prefix.text.visible) {
      prefix.update_content({ wrap_width: room })
      prefix.text.x = left
      left += prefix.text.width
      room = prefix.get_is_wrapped() ? 0 : room - prefix.text.width
    }
    title.text.visible = room > 0
    if (!title.text.visible) return
    title.update_content({ wrap_width: room })
    title.text.x = left
  }
}
