import { assert } from '#blocks/core/util/assert.ts'
import type { BlockJson, WorkspaceJson } from '#blocks/core/workspaceJson.ts'

import type { ProcedureManager } from './procedureManager.ts'
import { PROCEDURE_BLOCK_TYPES, type ProcedureParam } from './procedureTypes.ts'
import {
  delete_all,
  get_call_type,
  is_call_type,
  merge_all,
  register_all,
  type SavedProcedure,
} from './savedProcedures.ts'

const { DEF, RETURN, PARAM_ON_BLOCK } = PROCEDURE_BLOCK_TYPES

/**
 * Makes the functions and calls of a saved program known, before any of its blocks is built. With
 * renaming, those whose names are taken get others, in the program, too.
 */
export function load_from_json(
  manager: ProcedureManager,
  json: WorkspaceJson,
  should_rename: boolean,
): WorkspaceJson {
  if (should_rename) return rename_procedures_in_json(json, merge_all(manager, read_all(json)))
  register_all(manager, read_all(json))
  return json
}

/** Gives the ids of the definitions that went. */
export const delete_from_json = (manager: ProcedureManager, json: WorkspaceJson): string[] =>
  delete_all(manager, Object.values(json.blocks))

function rename_procedures_in_json(
  json: WorkspaceJson,
  names: ReadonlyMap<string, string>,
): WorkspaceJson {
  for (const { type, fields } of Object.values(json.blocks)) {
    const name = type === DEF || is_call_type(type) ? names.get(fields.NAME ?? '') : undefined
    if (name !== undefined) fields.NAME = name
  }
  return json
}

export const find_caller_blocks = ({ blocks }: WorkspaceJson, name: string): BlockJson[] =>
  Object.values(blocks).filter(({ type, fields }) => is_call_type(type) && fields.NAME === name)

function* read_all(json: WorkspaceJson): Generator<SavedProcedure> {
  for (const [id, block] of Object.entries(json.blocks)) {
    const { type, mutation } = block
    if (type === DEF) {
      const [params, return_count] = [read_params(json, id), count_returns(json, id)]
      yield { kind: 'def', id, name: read_name(block), params, return_count }
    } else if (is_call_type(type)) {
      const def_id = / def_id="([^"]*)"/.exec(mutation)?.[1] ?? ''
      const params = read_called_params(mutation)
      yield { kind: get_call_type(type), id, name: read_name(block), params, def_id }
    }
  }
}

function read_name({ fields }: BlockJson): string {
  assert(fields.NAME)
  return fields.NAME
}

export function read_params(
  { blocks, connections }: WorkspaceJson,
  def_id: string,
): ProcedureParam[] {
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
export function count_returns({ blocks, connections }: WorkspaceJson, def_id: string): number {
  const ids = new Set([def_id])
  // The set grows on the way. Simultaneous edits may have left a ring.
  for (const id of ids) for (const child in connections[id]) ids.add(child)
  return [...ids].filter((id) => {
    const block = blocks[id]
    return block?.type === RETURN && 'VALUE' in block.shadows
  }).length
}

/** The library writes the elements of a mutation in just this form. */
const read_called_params = (mutation: string): ProcedureParam[] =>
  Array.from(
    mutation.matchAll(/<procedures_2_parameter_shadow([^>]+)><\/procedures_2_parameter_shadow>/g),
    ([element, attributes]) => {
      const param_name = / name="([^"]*)"/.exec(attributes!)?.[1]
      assert(
        param_name !== undefined,
        `Trying to extract param name from invalid procedures_2_parameter_shadow: ${element}`,
      )
      return { param_name }
    },
  )
