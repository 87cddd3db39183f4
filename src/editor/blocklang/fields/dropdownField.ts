import { type BlockDefinitionArg, FieldDropdown } from '#blocks/tamber.ts'

/** An argument of a block definition that is such a field. */
export interface ToviDropdownArg extends BlockDefinitionArg {
  /** Gets the new value alone; `this.source_block` leads it to the block. */
  optOnchange?: (this: ToviDropdownField, value: string) => void
}

/** A drop-down whose options the editor shows in a pop-up of its own. */
export class ToviDropdownField extends FieldDropdown {
  constructor({ options = [], advancedOptions, optOnchange }: ToviDropdownArg) {
    super({
      menu_generator: options,
      menu_generator_advanced: advancedOptions,
      opt_onchange: optOnchange,
    })
  }
}
