import { draw_arrow, move_drawing, paint_arrow } from '../fieldDrawing.ts'
import { FieldTextInput, type HtmlInput } from './fieldTextInput.ts'
import { SuggestionList } from './suggestionList.ts'

/** Gives the suggestions anew each time the list opens. */
export type TextSuggestions = () => { value: string }[]

/** A box to type into, with a list of suggestions below it. */
export class FieldTextDropdown extends FieldTextInput {
  override field_type = 'FieldTextDropdown'
  readonly get_options: TextSuggestions
  readonly padding_x = 10
  /** Beside a short text. */
  text_margin = 0
  list: SuggestionList | undefined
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
    input.style.textAlign = 'start'
    this.pad_input()
    this.list = new SuggestionList(
      this,
      this.get_options().map(({ value }) => value),
      (value) => {
        this.set_html_input_value(value)
        this.widget_div.hide()
      },
    )
    return input
  }
  pad_input(): void {
    if (this.html_input) {
      this.html_input.style.paddingLeft = `${this.padding_x + this.text_margin}px`
    }
  }
  override on_html_input_change(): void {
    super.on_html_input_change()
    this.pad_input()
    this.list?.highlight(this.get_value())
  }
  override widget_dispose(): () => void {
    return () => {
      super.widget_dispose()()
      this.close_list()
    }
  }
  override dispose(): void {
    this.close_list()
    super.dispose()
  }
  close_list(): void {
    this.list?.close()
    this.list = undefined
  }
}
