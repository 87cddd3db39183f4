import {
  draw_arrow,
  FieldNumber,
  type FieldNumberOptions,
  move_drawing,
  paint_arrow,
} from '#blocks/tamber.ts'

interface ToviNumberDropdownOptions extends FieldNumberOptions {
  /** Gives the suggestions anew each time the list opens; the first is the start value. */
  get_options: () => { value: number | string }[]
  /** These options win over the others. */
  numberOptions?: FieldNumberOptions
}

const ARROW_MIDDLE = 7

/** A number to type, with a list of suggestions below it. */
export class ToviNumberDropdownField extends FieldNumber {
  readonly dropdownConfig: ToviNumberDropdownOptions
  arrow: SVGGElement | undefined

  constructor(config: ToviNumberDropdownOptions) {
    const opt_value = config.opt_value || config.get_options()[0]?.value
    super({ ...config, opt_value, ...config.numberOptions })
    this.dropdownConfig = config
  }

  override render_(): void {
    const { text_element: text, field_group: group, size_: size, source_block: block } = this
    size.width = 0
    if (!this.visible_ || !text || !group || !block?.workspace) return
    this.update_height()
    text.textContent = this.get_display_text()
    const width = this.measure_text(text)
    this.text_margin = Math.max(0, this.theme.renderer.TEXT_MIN_WIDTH_IN_FIELD - width) / 2
    text.setAttribute('x', String(this.text_margin - 3))
    size.width = width + 2 * this.text_margin

    const { padding, arrow_type } = block.workspace.options.dropdown
    this.arrow ??= group.appendChild(draw_arrow(arrow_type))
    move_drawing(this.arrow, size.width + padding, size.height / 2 - ARROW_MIDDLE)
    paint_arrow(this, this.arrow)
    size.width += 2 * padding - 2
    this.update_border()
  }

  override show_editor(event?: Event, on_close?: () => void) {
    const input = super.show_editor(event, on_close)
    this.suggest(this.dropdownConfig.get_options().map(({ value }) => String(value)))
    return input
  }
}
