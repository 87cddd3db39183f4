import { Field, type FieldValidator } from '../field.ts'

export interface FieldTextInputOptions {
  text?: string | undefined
  opt_validator?: FieldValidator | undefined
}

export interface FieldTextInput {
  set_spell_check(on: boolean): void
  resize_editor(): void
  on_html_input_change(event: Event): void
  widget_dispose(): void
}
export class FieldTextInput extends Field {
  override field_type = 'FieldTextInput'

  constructor({ text }: FieldTextInputOptions) {
    super(text)
  }

  /** A short text stands in the middle of its box. */
  override update_width(): void {
    if (!this.text_element) return
    const width = this.utils.get_cached_width(this.text_element)
    const { TEXT_MIN_WIDTH_IN_FIELD, TEXT_PADDING_IN_FIELD } = this.theme.renderer
    const margin = this.source_block?.is_shadow()
      ? 0
      : Math.max(0, TEXT_MIN_WIDTH_IN_FIELD - width) / 2 + TEXT_PADDING_IN_FIELD
    this.text_element.setAttribute('x', String(margin))
    this.size_.width = width + 2 * margin
  }
}
