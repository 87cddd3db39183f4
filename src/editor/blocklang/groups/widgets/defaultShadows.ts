import escape from 'lodash/escape.js'

import { isTransparentColor } from '#base/colours.ts'
import { toText } from '#base/values.ts'
import { number_shadow, text_shadow } from '#blocks/tamber.ts'
import { DROPDOWN_PLACEHOLDER_OPTION_VALUE } from '#work/widgetTypes.ts'

import type { ValueTypes } from './checkTypes.ts'

/** What stands in an input until a block is put there. */
export function defaultShadowXml(valueType: ValueTypes, value: unknown): string {
  const text = toText(value ?? '')
  switch (kindOf(valueType, value)) {
    case 'number':
      return number_shadow(text || 0)
    case 'boolean':
      return shadow('widget_boolean', 'BOOL', value ? 'TRUE' : 'FALSE')
    case 'color':
      return shadow('color_picker', 'COLOR_PALETTE', isTransparentColor(text) ? '#ffffff' : text)
    case 'image':
      return shadow('image_file_list_dropdown', 'IMAGE_FILE_ID', DROPDOWN_PLACEHOLDER_OPTION_VALUE)
    case 'icon':
      return shadow('icon_file_list_dropdown', 'ICON_FILE_ID', DROPDOWN_PLACEHOLDER_OPTION_VALUE)
    case 'multilineString':
      return shadow('text_multiline', 'TEXT', text)
    case 'richTextString':
      return shadow('text_rich_text', 'TEXT', text)
    default:
      return text_shadow(text)
  }
}

/** Of several types the default value's own, or the first. */
export const kindOf = (valueType: ValueTypes, value: unknown) =>
  Array.isArray(valueType)
    ? (valueType.find((type) => type === typeof value) ?? valueType[0])
    : valueType

const shadow = (type: string, field: string, text: string) =>
  `<shadow type="${type}"><field name="${field}">${escape(text)}</field></shadow>`
