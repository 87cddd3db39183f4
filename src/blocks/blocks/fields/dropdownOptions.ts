import { OptionTypes } from '#blocks/core/enumerations.ts'
import { is_old_dropdown_option } from '#blocks/core/util/kinds.ts'
import { replace_message_references } from '#blocks/core/util/messageSlots.ts'
import { common_word_prefix, common_word_suffix } from '#blocks/core/util/texts.ts'

import type { FieldDropdown } from './fieldDropdown.ts'

export interface DropdownOptionIcon {
  /** An address, a number for its badge, or an element to copy. */
  src: string | number | SVGElement
  width?: number
  height?: number
  /** The gap behind it. */
  margin_right?: number
  /** Shown in the menu only. */
  is_hide?: boolean
}

/** Runs in place of choosing the option. */
type OptionCallback = (set_value: (value: string) => void) => void

/** Text, value, icon, callback. */
export type PlainDropdownOption = [
  text: string | { alt: string },
  value?: string,
  icon?: DropdownOptionIcon,
  callback?: OptionCallback,
]
interface OptionWithValue {
  value: string
  callback?: OptionCallback
  enabled?: boolean
  tooltip?: string
}
export type DropdownOption =
  | PlainDropdownOption
  | ({ type: 'basic'; text: string; icon?: DropdownOptionIcon } & OptionWithValue)
  | ({
      type: 'image_plus'
      text?: string
      index?: number | DropdownOptionIcon
      image_plus?: DropdownOptionIcon
    } & OptionWithValue)
  | DropdownGroup
  | { type: 'line' }
export interface DropdownGroup {
  type: 'group'
  name: string
  value?: string
  options: DropdownOption[]
}
export type DropdownOptions = DropdownOption[] | ((field: FieldDropdown) => DropdownOption[])

/** What an option shows and does, whichever form it has. */
export interface ReadOption {
  text: string
  value?: string | undefined
  icon?: DropdownOptionIcon | undefined
  callback?: OptionCallback | undefined
  enabled?: boolean | undefined
  tooltip?: string | undefined
}

export function read_option(option: DropdownOption): ReadOption {
  if (is_old_dropdown_option(option)) {
    const text = option[OptionTypes.TEXT]
    return {
      text: typeof text === 'string' ? text : text.alt,
      value: option[OptionTypes.VALUE],
      icon: option[OptionTypes.ICON],
      callback: option[OptionTypes.TRIGGER_EVENT],
    }
  }
  switch (option.type) {
    case 'basic':
      return option
    case 'image_plus': {
      const { index, text = '' } = option
      return { ...option, text, icon: typeof index === 'number' ? { src: index } : index }
    }
    case 'group':
      return { text: option.name }
    case 'line':
      return { text: '' }
  }
}

/** The options of all groups in one list. */
export const flatten_options = (options: DropdownOption[]): DropdownOption[] =>
  options.some(is_group)
    ? options.flatMap((option) => (is_group(option) ? flatten_options(option.options) : [option]))
    : [...options]

/** The first that passes. Lists of widgets are long, and each field looks through its own. */
export function find_option(
  options: DropdownOption[],
  passes: (option: ReadOption) => boolean,
): ReadOption | undefined {
  for (const option of options) {
    const read = read_option(option)
    if (passes(read)) return read
  }
  return undefined
}

export const is_group = (option: DropdownOption): option is DropdownGroup =>
  'type' in option && option.type === 'group'

/** The same options with the messages to which their texts refer. */
export const resolve_texts = (options: DropdownOption[]): DropdownOption[] =>
  options.map((option) => {
    if (is_group(option)) return { ...option, options: resolve_texts(option.options) }
    if (!is_old_dropdown_option(option)) return option
    const [text, ...rest] = option
    return typeof text === 'string'
      ? [replace_message_references(text), ...rest]
      : [{ ...text, alt: replace_message_references(text.alt) }, ...rest]
  })

interface TrimmedOptions {
  options: DropdownOption[]
  prefix?: string
  suffix?: string
}

/** Takes out the words with which all options begin or end: they become labels of the block. */
export function trim_options(options: DropdownOption[]): TrimmedOptions {
  const plain = options.filter(is_old_dropdown_option)
  const texts = plain.map(([text]) => text).filter((text) => typeof text === 'string')
  if (texts.length < 2 || texts.length < options.length) return { options }
  const start = common_word_prefix(texts)
  const end = common_word_suffix(texts)
  // One text would be left empty.
  const isWhole = start + end >= Math.min(...texts.map((text) => text.length))
  if (isWhole || start + end === 0) return { options }
  const [first = ''] = texts
  return {
    options: plain.map(([, value], place) => {
      const text = texts[place]!
      return [text.slice(start, text.length - end), value]
    }),
    prefix: first.slice(0, Math.max(0, start - 1)),
    suffix: end > 0 ? first.slice(first.length - end + 1) : '',
  }
}
