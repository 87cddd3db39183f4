import { FieldTextInput } from './fieldTextInput.ts'

/** Gives the suggestions anew each time the list opens. */
export type TextSuggestions = () => { value: string }[]

export class FieldTextDropdown extends FieldTextInput {
  override field_type = 'FieldTextDropdown'

  constructor(get_options: TextSuggestions) {
    super({ text: get_options()[0]?.value })
  }
}
