import { FieldTextInput, type FieldTextInputOptions } from './fieldTextInput.ts'

export interface FieldMultilineInputOptions extends FieldTextInputOptions {
  max_length?: number | undefined
  max_width?: number | undefined
}

export class FieldMultilineInput extends FieldTextInput {
  override field_type = 'FieldMultilineInput'

  constructor(options: FieldMultilineInputOptions) {
    super(options)
  }
}
