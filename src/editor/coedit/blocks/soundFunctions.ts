// What two people have done to one function at once, in a form that holds for everybody.
import {
  count_returns,
  create_xml_element,
  get_legal_procedure_name,
  type I,
  PROCEDURE_BLOCK_INPUT_NAMES,
  PROCEDURE_BLOCK_TYPES,
  type ProcedureParam,
  read_params,
  Tamber,
} from '#blocks/tamber.ts'
import { groupBy } from '#base/lists.ts'

const { DEF, CALL_RETURN, CALL_NORETURN, PARAM_ON_BLOCK } = PROCEDURE_BLOCK_TYPES
const { PARAM_PREFIX, ARG_PREFIX } = PROCEDURE_BLOCK_INPUT_NAMES

export const isCall = ({ type }: I.BlockJson): boolean =>
  type === CALL_RETURN || type === CALL_NORETURN

/** The id of the definition, which may be gone; only the name where the call knows no more. */
export const findCalled = (
  { blocks }: I.WorkspaceJson,
  { mutation, fields }: I.BlockJson,
): string =>
  / def_id="([^"]+)"/.exec(mutation)?.[1] ??
  Object.values(blocks).find(({ type, fields: { NAME } }) => type === DEF && NAME === fields.NAME)
    ?.id ??
  fields.NAME ??
  ''

/** Each function has a name of its own and all parameters that people have given it. Its calls follow. */
export function fitFunctions({ blocks, connections, comments }: I.WorkspaceJson): I.WorkspaceJson {
  const json = { blocks: { ...blocks }, connections: { ...connections }, comments }
  const records = Object.values(blocks)
  const names: string[] = []
  const calls = groupBy(records.filter(isCall), (call) => findCalled(json, call))
  for (const { id, type, fields } of records) {
    if (type !== DEF || !fields.NAME) continue
    const name = get_legal_procedure_name(fields.NAME, names)
    names.push(name)
    fitDefinition(json, id)
    setName(json, id, name)
  }
  for (const [called, group] of Object.entries(calls)) {
    const isDefined = called in blocks
    const params = isDefined ? read_params(json, called) : guessParams(group)
    const givesValue = isDefined && count_returns(json, called) > 0
    for (const { id, type } of group) {
      fitCall(json, id, params)
      if (isDefined) setName(json, id, json.blocks[called]!.fields.NAME!)
      json.blocks[id]!.disabled = type === CALL_RETURN ? !givesValue : !isDefined
    }
  }
  return json
}

function setName({ blocks }: I.WorkspaceJson, id: string, NAME: string): void {
  blocks[id]!.fields = { ...blocks[id]!.fields, NAME }
}

/** Two people may have added one each at the same place, or both the same one. */
function fitDefinition(json: I.WorkspaceJson, id: string): void {
  const names = new Set<string | undefined>([undefined, ''])
  const params = listRow(json, id, PARAM_PREFIX).filter((param) => {
    const { type, fields } = json.blocks[param.id]!
    const isNew = type === PARAM_ON_BLOCK && !names.has(fields.param_name)
    names.add(fields.param_name)
    return isNew
  })
  fillRow(json, id, PARAM_PREFIX, {
    held: params.map((param) => param.id),
    writeTemplate: () => Tamber.Blocks.SHADOW.math,
    makeArg: (index) => create_xml_element('arg', { name: PARAM_PREFIX + index }),
  })
}

/** Without the definition only its calls tell how many there are. */
function guessParams(calls: I.BlockJson[]): ProcedureParam[] {
  const counts = calls.map(
    ({ shadows }) => Object.keys(shadows).filter((name) => name.startsWith(ARG_PREFIX)).length,
  )
  return Array.from({ length: Math.max(...counts) }, () => ({ param_name: '' }))
}

function fitCall(json: I.WorkspaceJson, id: string, params: ProcedureParam[]): void {
  const present = listRow(json, id, ARG_PREFIX)
  fillRow(json, id, ARG_PREFIX, {
    held: params.map((_, place) => present.find(({ index }) => index === place)?.id),
    writeTemplate(index) {
      const shadow = create_xml_element('shadow', { type: 'default_value' })
      const value = params[index]!.default_value ?? '0'
      shadow.append(create_xml_element('field', { name: 'TEXT' }, value))
      return Tamber.xml.dom_to_text(shadow)
    },
    makeArg(index) {
      const { param_name: name, default_value: value = '0' } = params[index]!
      return create_xml_element('procedures_2_parameter_shadow', { name, value })
    },
  })
}

/** Which number the input has in its row. */
const getIndex = (link: I.ConnectionJson, prefix: string) =>
  link.type === 'input' && link.input_name.startsWith(prefix)
    ? Number(link.input_name.slice(prefix.length))
    : -1

const listRow = (json: I.WorkspaceJson, parent: string, prefix: string) =>
  Object.entries(json.connections[parent] ?? {})
    .map(([id, link]) => ({ id, index: getIndex(link, prefix) }))
    .filter(({ index }) => index >= 0)
    .sort((one, other) => one.index - other.index)

/** Inputs whose number follows that of the parameters. */
interface Row {
  held: (string | undefined)[]
  writeTemplate: (index: number) => string
  /** Makes what the mutation has for the input. */
  makeArg: (index: number) => Element
}

function fillRow(json: I.WorkspaceJson, id: string, prefix: string, row: Row): void {
  const { held, writeTemplate, makeArg } = row
  const record = { ...json.blocks[id]! }
  json.blocks[id] = record
  const links = Object.entries(json.connections[id] ?? {}).filter(
    ([, link]) => getIndex(link, prefix) < 0,
  )
  const shadows = Object.entries(record.shadows).filter(([name]) => !name.startsWith(prefix))
  for (const [index, child] of held.entries()) {
    const input_name = prefix + index
    if (child) links.push([child, { type: 'input', input_type: 'value', input_name }])
    shadows.push([input_name, record.shadows[input_name] ?? writeTemplate(index)])
  }
  json.connections[id] = Object.fromEntries(links)
  record.shadows = Object.fromEntries(shadows)

  // Texts are compared with each change, and take long to parse.
  if ([...record.mutation.matchAll(MUTATION_ARG)].length === held.length) return
  const mutation = Tamber.utils.string_to_dom(record.mutation || '<mutation></mutation>')
  if (!mutation) return
  mutation.textContent = ''
  mutation.append(...held.map((_, index) => makeArg(index)))
  record.mutation = Tamber.xml.dom_to_text(mutation)
}

const MUTATION_ARG = /<(arg|procedures_2_parameter_shadow)\b/gi
