import { FieldTextInput, type FieldTextInputOptions } from './fieldTextInput.ts'

export interface FieldDefaultValueOptions extends FieldTextInputOptions {
  default_value?: string | undefined
  enable_empty?: boolean | undefined
}

export interface FieldDefaultValue {
  has_been_edited: boolean
  set_has_been_edited(on: boolean): void
}
export class FieldDefaultValue extends FieldTextInput {
  override field_type = 'FieldDefaultValue'

  constructor({ default_value }: FieldDefaultValueOptions) {
    super({ text: default_value || '0' })
  }
}
