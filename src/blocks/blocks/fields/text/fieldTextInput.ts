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
}
