import { assert } from '#blocks/core/util/assert.ts'
import type { BlockJson, WorkspaceJson } from '#blocks/core/workspaceJson.ts'

import type { ProcedureManager } from './procedureManager.ts'
import { PROCEDURE_BLOCK_TYPES, type ProcedureParam } from './procedureTypes.ts'

const { DEF, RETURN, CALL_RETURN, CALL_NORETURN, PARAM_ON_BLOCK } = PROCEDURE_BLOCK_TYPES

/** Makes the functions and calls of a saved program known, before any of its blocks is built. */
export function load_from_json(
  manager: ProcedureManager,
  json: WorkspaceJson,
  _should_rename: false,
): WorkspaceJson {
  for (const [id, block] of Object.entries(json.blocks)) {
    if (block.type === DEF) {
      const record = manager.add_procedure_def(read_name(block), id)
      record.params = read_params(json, id)
      record.return_count = count_returns(json, id)
    } else if (block.type === CALL_RETURN || block.type === CALL_NORETURN) {
      const name = read_name(block)
      if (!manager.get_procedure_by_name(name)) {
        const record = manager.add_procedure_def(name, '')
        record.params = read_called_params(block).map((param_name) => ({ param_name }))
        record.disabled = true
      }
      manager.add_caller(name, id, block.type === CALL_RETURN ? 'call_return' : 'call')
    }
  }
  return json
}

function read_name({ fields }: BlockJson): string {
  assert(fields.NAME)
  return fields.NAME
}

function read_params({ blocks, connections }: WorkspaceJson, def_id: string): ProcedureParam[] {
  return Object.entries(connections[def_id] ?? {})
    .flatMap(([id, link]) => {
      const index = link.type === 'input' ? /^PARAMS(.*)/.exec(link.input_name)?.[1] : undefined
      return index === undefined ? [] : { index: Number(index), block: blocks[id] }
    })
    .sort((a, b) => a.index - b.index)
    .map(({ block }) => {
      assert(block?.type === PARAM_ON_BLOCK && block.fields.param_name)
      const { param_name, param_default_value = '' } = block.fields
      // The definition shows "=" before it.
      return { param_name, default_value: param_default_value.slice(1) || undefined }
    })
}

/** Of those that give a value, at any depth. */
function count_returns({ blocks, connections }: WorkspaceJson, def_id: string): number {
  const ids = [def_id]
  // The list grows on the way.
  for (const id of ids) ids.push(...Object.keys(connections[id] ?? {}))
  return ids.filter((id) => {
    const block = blocks[id]
    return block?.type === RETURN && 'VALUE' in block.shadows
  }).length
}

/** The library writes the elements of a mutation in just this form. */
const read_called_params = ({ mutation }: BlockJson): string[] =>
  Array.from(
    mutation.matchAll(/<procedures_2_parameter_shadow([^>]+)><\/procedures_2_parameter_shadow>/g),
    ([element, attributes]) => {
      const name = / name="([^"]*)"/.exec(attributes!)?.[1]
      assert(
        name !== undefined,
        `Trying to extract param name from invalid procedures_2_parameter_shadow: ${element}`,
      )
      return name
    },
  )
