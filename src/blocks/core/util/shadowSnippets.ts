import { clone_node } from './dom.ts'
import { parse_attrs, string_to_dom } from './xmlText.ts'

type Attributes = Record<string, string>

const shadow_type_map: Readonly<Record<string, string>> = {
  text: '<shadow type="text"><field name="TEXT"></field></shadow>',
  math_number: '<shadow type="math_number"><field name="NUM"></field></shadow>',
  logic_empty: '<empty type="logic_empty"><field name="BOOL"></field></empty>',
  lists_get: '<shadow type="lists_get"><field name="VAR"></field></shadow>',
}
const templates = new Map<string, Element>()

/** A copy of the snippet of that type, filled in. */
export function get_shadow_dom(
  type: string,
  text?: string | null,
  attributes: Attributes = {},
  field_attributes: Attributes = {},
): Element {
  const template = templates.get(type) ?? string_to_dom(shadow_type_map[type] ?? '')
  if (!template) throw new Error(`there is no snippet of type ${type}`)
  templates.set(type, template)
  const root = clone_node(template, true)
  for (const [name, value] of Object.entries(attributes)) root.setAttribute(name, value)
  const field = root.firstElementChild
  if (field && text !== undefined && text !== null) field.textContent = text
  for (const [name, value] of Object.entries(field_attributes)) field?.setAttribute(name, value)
  return root
}

/** Reads one of the known snippets without a parser. Character references stay as written. */
export function try_parse_shadow(text: string): Element | undefined {
  const shadow =
    /^<shadow((?:\s[^>]*)?\stype="([^"]*)"[^>]*)>[^<]*<field([^>]*)>([^]*)<\/field>[^<]*<\/shadow>$/.exec(
      text,
    )
  const empty = /^<empty((?:\s[^>]*)?\stype="([^"]*)"[^>]*?)\/?>/.exec(text)
  const [, attributes, type = '', field, content] = shadow ?? empty ?? []
  if (!Object.keys(shadow_type_map).includes(type)) return undefined
  return get_shadow_dom(type, content, parse_attrs(attributes), parse_attrs(field))
}

export function string_to_dom_with_shadow_cache(text: string): Element {
  const element = try_parse_shadow(text) ?? string_to_dom(text)
  if (!element) throw new Error(`Cannot convert string to xml. ${text}`)
  return element
}
