import { draw_arrow, move_drawing, paint_arrow } from '../fieldDrawing.ts'
import { FieldTextInput, type HtmlInput } from './fieldTextInput.ts'

/** Gives the suggestions anew each time the list opens. */
export type TextSuggestions = () => { value: string }[]

/** A box to type into, with a list of suggestions below it. */
export class FieldTextDropdown extends FieldTextInput {
  override field_type = 'FieldTextDropdown'
  readonly get_options: TextSuggestions
  override padding_x = 10
  arrow: SVGGElement | undefined

  constructor(get_options: TextSuggestions) {
    super({ text: get_options()[0]?.value })
    this.get_options = get_options
  }

  override render_(): void {
    const { text_element: text, field_group: group, size_: size, source_block: block } = this
    size.width = 0
    if (!this.visible_ || !text || !group || !block?.workspace) return
    const { padding, arrow_type } = block.workspace.options.dropdown
    text.textContent = this.get_display_text()
    this.update_height()
    const width = this.measure_text(text)
    const least = this.theme.renderer.TEXT_MIN_WIDTH_IN_FIELD
    this.text_margin = Math.max(0, least - width) / 2
    text.setAttribute('x', String(this.padding_x + this.text_margin))
    const arrow_x = this.padding_x + Math.max(width, least) + padding
    this.arrow ??= group.appendChild(draw_arrow(arrow_type))
    move_drawing(this.arrow, arrow_x, size.height / 2 - 7)
    paint_arrow(this, this.arrow)
    size.width = arrow_x + 12 + padding
    this.update_border()
  }

  override show_editor(): HtmlInput {
    const input = super.show_editor()
    this.suggest(this.get_options().map(({ value }) => value))
    return input
  }
}
