import { Field, type FieldValidator } from './field.ts'
import type { FieldLabel } from './fieldLabel.ts'

export interface DropdownOptionIcon {
  /** An address, a number for its badge, or an element to copy. */
  src: string | number | SVGElement
  width?: number
  height?: number
  margin_right?: number
  is_hide?: boolean
}

/** Text, value, icon, callback. */
export type PlainDropdownOption = [
  text: string | { alt: string },
  value?: string,
  icon?: DropdownOptionIcon,
  callback?: () => void,
]
interface OptionWithValue {
  text: string
  value: string
  callback?: () => void
  enabled?: boolean
  tooltip?: string
}
export type DropdownOption =
  | PlainDropdownOption
  | ({ type: 'basic'; icon?: DropdownOptionIcon } & OptionWithValue)
  | ({
      type: 'image_plus'
      index?: number | DropdownOptionIcon
      image_plus?: DropdownOptionIcon
    } & OptionWithValue)
  | { type: 'group'; name: string; value?: string; options: DropdownOption[] }
  | { type: 'line' }
export type DropdownOptions = DropdownOption[] | ((field: FieldDropdown) => DropdownOption[])

export interface FieldDropdownOptions {
  menu_generator: DropdownOptions
  menu_generator_advanced?: DropdownOptions | undefined
  selected_index?: number | (() => number) | undefined
  opt_onchange?: ((value: string) => void) | undefined
  opt_validator?: FieldValidator | undefined
}

export interface FieldDropdown {
  value_: string
  prefix_field: FieldLabel | undefined
  suffix_field: FieldLabel | undefined
  get_options(): DropdownOption[]
  get_advanced_options(): DropdownOption[] | undefined
  change_editor_style(showing: boolean): void
}
export class FieldDropdown extends Field {
  override field_type = 'FieldDropdown'
  readonly menu_generator: DropdownOptions

  constructor({ menu_generator }: FieldDropdownOptions) {
    super(undefined)
    this.menu_generator = menu_generator
  }
}
