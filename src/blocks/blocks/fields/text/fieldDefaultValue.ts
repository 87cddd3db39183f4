import { FieldTextInput, type FieldTextInputOptions } from './fieldTextInput.ts'

export interface FieldDefaultValueOptions extends FieldTextInputOptions {
  default_value?: string | undefined
  enable_empty?: boolean | undefined
}

/** Shows its value faintly until somebody types. */
export class FieldDefaultValue extends FieldTextInput {
  override field_type = 'FieldDefaultValue'
  has_been_edited = false
  readonly enable_empty: boolean
  /** Open until the editor closes. */
  group_ = ''

  constructor({ default_value, enable_empty = false, opt_validator }: FieldDefaultValueOptions) {
    super({ text: enable_empty ? default_value : default_value || '0', opt_validator })
    this.enable_empty = enable_empty
  }

  set_has_been_edited(on: boolean): void {
    const { source_block: block, has_been_edited: old_value, events, name } = this
    if (on === old_value) return
    if (block && events.is_enabled()) {
      // The group stays open for the typed text: both are one step of undo.
      events.set_group(events.get_group() || true)
      this.group_ = events.get_group()
      const change = { block, old_value, new_value: on, name }
      events.fire(this.change_event_factory('field_default_value', change))
    }
    this.has_been_edited = on
    this.rerender()
  }
  rerender(): void {
    this.text_element?.classList.toggle('tamberTextDefault', !this.has_been_edited)
  }
  override init(): void {
    super.init()
    this.rerender()
  }

  override dispose(): void {
    const isEdited = this.html_input !== undefined
    super.dispose()
    if (isEdited && this.events.get_group() === this.group_) this.events.set_group(false)
  }

  override on_html_input_change(): void {
    this.set_has_been_edited(true)
    super.on_html_input_change()
  }
  get_validated_value(value: string, fallback: string): string {
    return value || this.enable_empty ? value : fallback
  }
  override widget_dispose(): () => void {
    return () => {
      const { html_input: input } = this
      if (!input) return
      super.widget_dispose(this.get_validated_value(this.read_input(input), input.defaultValue))()
    }
  }
}
