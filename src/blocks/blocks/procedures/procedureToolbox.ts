import { create_xml_element } from '#blocks/core/xml/blockXml.ts'

import type { ProcedureManager } from './procedureManager.ts'
import { PROCEDURE_BLOCK_TYPES, type ProcedureRecord } from './procedureTypes.ts'

const { DEF, RETURN, CALL_RETURN, CALL_NORETURN } = PROCEDURE_BLOCK_TYPES

/** What the toolbox offers: a new function, a return, and calls of the functions that there are. */
export function list_procedures(manager: ProcedureManager): Element[] {
  const callable = Array.from(manager.get_procedures().values())
    .filter(({ disabled }) => !disabled)
    .sort((a, b) => a.created_timestamp - b.created_timestamp)
  return [
    create_xml_element('block', { type: DEF }),
    create_xml_element('block', { type: RETURN }),
    create_xml_element('sep', { gap: '30' }),
    ...callable.flatMap((record) => [
      write_call(CALL_NORETURN, record),
      ...(record.return_count > 0 ? [write_call(CALL_RETURN, record)] : []),
    ]),
  ]
}

function write_call(type: string, { name, params }: ProcedureRecord): Element {
  const mutation = create_xml_element('mutation', { name })
  for (const { param_name, default_value = '0' } of params) {
    const param = { name: param_name, value: default_value }
    mutation.append(create_xml_element('procedures_2_parameter_shadow', param))
  }
  const call = create_xml_element('block', { type })
  call.append(mutation, create_xml_element('field', { name: 'NAME' }, name))
  return call
}
