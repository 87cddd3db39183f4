import { Field, type FieldValidator } from './field.ts'

export interface FieldColourOptions {
  colour?: string | undefined
  opt_validator?: FieldValidator | undefined
}

export interface FieldColour {
  widget_dispose(): void
}
export class FieldColour extends Field {
  override field_type = 'FieldColour'

  constructor({ colour }: FieldColourOptions) {
    super(colour)
  }
}
