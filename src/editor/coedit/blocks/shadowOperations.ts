// Shadow blocks stand in the inputs that nothing else fills. Each is made from its input's template.
import type { JSONOp } from 'ot-json1'

import { I, Tamber } from '#blocks/tamber.ts'

import { getRecord, inSequence, removeAt, setAt } from './screenOperations.ts'

/** Makes the shadow block under the id in its template, or under the given one. */
export function makeShadow(
  template: string | undefined,
  parent_id: string,
  id?: string,
): I.BlockJson | undefined {
  const element = parse(template)
  if (element && id) element.id = id
  const record = element && Tamber.json.block_dom_to_json(element).blocks[element.id]
  return record && { ...record, parent_id, visible: record.visible || I.BlockVisibility.VISIBLE }
}

/** Without an id in the template the block on the page has a new one: then the comparison tells it. */
export function respawn_shadow(json: I.WorkspaceJson, parent: string, input_name: string): JSONOp {
  const shadow = makeShadow(getRecord(json, parent).shadows[input_name], parent)
  if (!shadow) return null
  const link = { type: 'input', input_type: 'value', input_name }
  return inSequence(
    json,
    (now) => setAt(now, ['blocks', shadow.id], shadow),
    (now) => setAt(now, ['connections', shadow.id], {}),
    (now) => setAt(now, ['connections', parent, shadow.id], link),
  )
}

/** Takes the shadow block out of the input. Its template keeps what the user has typed. */
export function delete_shadow(json: I.WorkspaceJson, parent: string, input_name: string): JSONOp {
  const links = Object.entries(json.connections[parent] ?? {})
  const [shadow] =
    links.find(([, link]) => link.type === 'input' && link.input_name === input_name) ?? []
  if (shadow === undefined) return null
  const record = getRecord(json, shadow)
  if (!record.is_shadow) return null
  return inSequence(
    json,
    (now) => removeAt(now, ['blocks', shadow]),
    (now) => removeAt(now, ['connections', shadow]),
    (now) => removeAt(now, ['connections', parent, shadow]),
    (now) => keepState(now, parent, input_name, record),
  )
}

function keepState(
  json: I.WorkspaceJson,
  parent: string,
  input_name: string,
  { id, fields, field_extra_attr }: I.BlockJson,
): JSONOp {
  const template = getRecord(json, parent).shadows[input_name]
  const element = parse(template)
  if (!element) return null
  element.setAttribute('id', id)
  // The template of a colour begins with its mutation.
  const field = [...element.children].find(({ localName }) => localName === 'field')
  const names = Object.keys(fields)
  const value = fields[names[names.length - 1] ?? '']
  if (field && value !== undefined) field.textContent = value
  const extra = names
    .map((name) => field_extra_attr[name])
    .filter(Boolean)
    .pop()
  for (const [name, attribute] of Object.entries(extra ?? {})) {
    field?.setAttribute(name, JSON.stringify(attribute))
  }
  const text = Tamber.xml.dom_to_text(element)
  return text === template ? null : setAt(json, ['blocks', parent, 'shadows', input_name], text)
}

const parse = (template = '') => (template ? Tamber.utils.string_to_dom(template) : undefined)
