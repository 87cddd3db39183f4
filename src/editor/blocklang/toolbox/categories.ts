// What the toolbox offers whatever widgets a work has.
import { i18n } from '#blocks/tamber.ts'

import type { BlockMessageKey } from '../messages/blockMessages.ts'
import { messageText } from '../registry/definitions.ts'

/** Leaves room between two groups of blocks. */
export const TOOLBOX_SEPARATOR = '-----'

/** Headings between the blocks of a category, by the type under which the flyout draws them. */
export const toolboxLabels = {
  category_number: '数字',
  category_bool: '布尔',
  category_string: '字符',
  category_condition: '条件',
  category_circle: '循环',
  category_wait: '等待',
  category_console: '控制台',
}

/** Headings above the blocks of variables, each with a mark in its own colour. */
export type VariableLabelType = 'PRIMITIVE' | 'ARRAY' | 'OBJECT' | 'STORAGE'

const heading = (type: keyof typeof toolboxLabels) => `<label type="${type}"></label>`

/** Pages that draw the mark in their own way get its size and place from here. */
const markedHeading = (type: VariableLabelType) =>
  `<label type="${type}" width="10" height="10" align="center"></label>`

interface BasicCategory {
  id: string
  text: BlockMessageKey
  iconId: string
  /** Types, separators and labels, or the name under which the workspace knows how to make them. */
  blocks: readonly string[] | string
}

export const basicToolboxCategories: readonly BasicCategory[] = [
  {
    id: 'toolbox-event',
    text: 'EVENT',
    iconId: 'icon-toolbox-event',
    blocks: [
      'screen_on_open',
      'screen_on_open_get_param',
      'app_on_switch_background',
      'new_screen_navigate_to',
      'new_screen_navigate_to_by_value',
      TOOLBOX_SEPARATOR,
      'broadcast_on_receive',
      'broadcast_send',
      'broadcast_send_and_wait',
    ],
  },
  {
    id: 'toolbox-control',
    text: 'CONTROL',
    iconId: 'icon-toolbox-control',
    blocks: [
      heading('category_condition'),
      'controls_if',
      TOOLBOX_SEPARATOR,
      heading('category_circle'),
      'loop_conditionally',
      'loop_finitely',
      'loop_infinitely',
      'controls_for_closed_range',
      TOOLBOX_SEPARATOR,
      'break_loop',
      'continue_loop',
      TOOLBOX_SEPARATOR,
      heading('category_wait'),
      'sleep',
      'wait_until',
      TOOLBOX_SEPARATOR,
      heading('category_console'),
      'new_console_log',
    ],
  },
  {
    id: 'toolbox-feature',
    text: 'PHONE',
    iconId: 'icon-toolbox-feature',
    blocks: [
      'phone_vibrate',
      TOOLBOX_SEPARATOR,
      'date_get_current_date',
      'date_check_date_is_equal',
      'date_get_date_minus_operation',
      TOOLBOX_SEPARATOR,
      'brightness_set_brightness',
      'brightness_get_brightness',
      'brightness_set_keep_screen_on',
      TOOLBOX_SEPARATOR,
      'phone_battery_level',
    ],
  },
  {
    id: 'toolbox-operator',
    text: 'OPERATOR',
    iconId: 'icon-toolbox-operation',
    blocks: [
      heading('category_number'),
      'math_shadow_number',
      'math_operation',
      'math_random_integer',
      TOOLBOX_SEPARATOR,
      'math_round',
      'math_complex_operation',
      'math_modulo',
      'math_trig',
      TOOLBOX_SEPARATOR,
      'math_check_divisible',
      'math_number_property',
      TOOLBOX_SEPARATOR,
      heading('category_bool'),
      'math_compare',
      'logic_operation',
      'logic_negate',
      'logic_boolean',
      TOOLBOX_SEPARATOR,
      heading('category_string'),
      'text_shadow',
      'text_join',
      'text_get_length',
      'text_split_text',
      'text_slice',
      'text_check_contain',
      TOOLBOX_SEPARATOR,
      'text_convert_type',
    ],
  },
  {
    id: 'toolbox-primitive',
    text: 'PRIMITIVE',
    iconId: 'icon-toolbox-variable',
    blocks: [markedHeading('PRIMITIVE'), 'variables_get', 'variables_set', 'variables_change'],
  },
  {
    id: 'toolbox-array',
    text: 'ARRAY',
    iconId: 'icon-toolbox-list',
    blocks: [
      markedHeading('ARRAY'),
      'array_get',
      'lists_append',
      'lists_insert_value',
      'array_remove_item',
      'lists_replace',
      'array_copy',
      TOOLBOX_SEPARATOR,
      'array_get_item',
      'array_get_length',
      'lists_index_of',
      'lists_is_exist',
      TOOLBOX_SEPARATOR,
      'array_foreach',
    ],
  },
  {
    id: 'toolbox-object',
    text: 'OBJECT',
    iconId: 'icon-toolbox-object',
    blocks: [
      markedHeading('OBJECT'),
      'object_get',
      'object_create',
      'object_set_item',
      'object_delete_item',
      'object_clear',
      TOOLBOX_SEPARATOR,
      'object_length',
      'object_get_item',
      'object_include_key',
    ],
  },
  {
    id: 'toolbox-function',
    text: 'FUNCTION',
    iconId: 'icon-toolbox-function',
    blocks: 'PROCEDURE',
  },
]

/** Rows that fold and unfold; below them stand the widgets of the work. */
export const widgetHeaderCategories = [
  { name: 'toolbox-widget', text: i18n('COMPONENTS') },
  { name: 'toolbox-invisible-widget', text: i18n('INVISIBLE_COMPONENTS') },
  { name: 'toolbox-global-widget', text: i18n('GLOBAL_COMPONENTS') },
  { name: 'toolbox-any-widget', text: i18n('ANY_COMPONENTS') },
] as const

/** "" for what is no basic category. */
export function getToolboxCategoryText(id: string): string {
  const category = basicToolboxCategories.find((each) => each.id === id)
  return category ? messageText(category.text) : ''
}
