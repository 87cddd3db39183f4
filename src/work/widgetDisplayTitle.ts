/*
 * Finds the title to show for a widget: its own title, then its content title, then cleaned text
 * from the attribute its component names.
 */
import { NAME_FORBIDDEN_CHARS_PATTERN } from '#base/names.ts'
import { toText } from '#base/values.ts'

import { getComponent } from './componentRegistry.ts'
import { getWidgetById } from './editorWidgetMap.ts'

const MAX_LENGTH = 20

/** Widgets without a name of their own go by what they show. */
export function getWidgetDisplayTitle(id: string): string {
  const widget = getWidgetById(id)
  if (!widget) return ''
  const { title, contentTitle, type, attributes } = widget
  const field = getComponent(type)?.contentTextField
  if (title || contentTitle || !field) return title || contentTitle || ''
  const text = toText(attributes[field] ?? '')
  // Forbidden characters go first, so they don't use up the 20.
  return text.replace(NAME_FORBIDDEN_CHARS_PATTERN, '').slice(0, MAX_LENGTH)
}
