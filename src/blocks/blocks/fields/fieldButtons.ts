import { FieldImage, type FieldImageOptions } from './fieldImage.ts'

export interface FieldButtonOptions extends FieldImageOptions {
  opt_callback?: (() => void) | undefined
  has_circle?: boolean | undefined
}
export class FieldButton extends FieldImage {
  override field_type = 'FieldButton'

  constructor(options: FieldButtonOptions) {
    super(options)
  }
}

/** Asks its block for one more input. */
export class MutationAddButton extends FieldImage {
  override field_type = 'FieldMutation'

  constructor() {
    super({ src: '' })
  }
}

/** Takes an input from its block. */
export class MutationRemoveButton extends FieldImage {
  override field_type = 'FieldMutation'
  readonly index: number | undefined

  constructor(index?: number) {
    super({ src: '' })
    this.index = index
  }
}
