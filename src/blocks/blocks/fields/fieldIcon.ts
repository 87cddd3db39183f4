import { FieldImage, type FieldImageOptions } from './fieldImage.ts'

export interface FieldIconOptions extends FieldImageOptions {
  opt_is_head?: boolean | undefined
}

export interface FieldIcon {
  opt_is_head_: boolean | undefined
}
export class FieldIcon extends FieldImage {
  override field_type = 'FieldIcon'

  constructor(options: FieldIconOptions) {
    super(options)
  }
}
