import { assert } from '#blocks/core/util/assert.ts'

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
 * Makes the functions and calls among the blocks known, before any of the blocks is built. With
 * renaming, those whose names are taken get others; the element is changed accordingly.
 */
export function load_from_xml(
  manager: ProcedureManager,
  element: Element,
  should_rename: boolean,
): Element {
  if (should_rename) return rename_procedures_in_xml(element, merge_all(manager, read_all(element)))
  register_all(manager, read_all(element))
  for (const block of find_blocks(element)) {
    if (type_of(block) === DEF) {
      write_name(block, manager.get_procedure_name_by_def(read_id(block)))
    }
  }
  return element
}

/** Gives the ids of the definitions that went. */
export const delete_from_xml = (manager: ProcedureManager, element: Element): string[] =>
  delete_all(
    manager,
    find_blocks(element)
      .filter((block) => is_procedure(type_of(block)))
      .map((block) => ({ type: type_of(block), id: read_id(block) })),
  )

function rename_procedures_in_xml(element: Element, names: ReadonlyMap<string, string>): Element {
  for (const block of find_blocks(element)) {
    const type = type_of(block)
    const name = is_procedure(type) ? names.get(find_field(block)?.textContent ?? '') : undefined
    if (name === undefined) continue
    write_name(block, name)
    if (is_call_type(type)) find_mutation(block)?.setAttribute('name', name)
  }
  return element
}

/** The element itself comes first, if it is one. */
export const find_blocks = (element: Element): Element[] => [
  ...(element.localName.toLowerCase() === 'block' ? [element] : []),
  ...element.querySelectorAll('block'),
]

function* read_all(element: Element): Generator<SavedProcedure> {
  for (const block of find_blocks(element)) {
    const type = type_of(block)
    if (type === DEF) {
      const [params, return_count] = [read_params(block), count_returns(block)]
      yield { kind: 'def', id: read_id(block), name: read_name(block), params, return_count }
    } else if (is_call_type(type)) {
      const mutation = find_mutation(block)
      const def_id = mutation?.getAttribute('def_id') ?? ''
      const shadows = [...(mutation?.children ?? [])].filter(
        ({ localName }) => localName.toLowerCase() === 'procedures_2_parameter_shadow',
      )
      const params = shadows.map((shadow) => ({ param_name: shadow.getAttribute('name') ?? '' }))
      yield {
        kind: get_call_type(type),
        id: read_id(block),
        name: read_name(block),
        params,
        def_id,
      }
    }
  }
}

const type_of = (block: Element) => block.getAttribute('type') ?? ''
const is_procedure = (type: string) => type === DEF || is_call_type(type)

const find_field = (block: Element, name = 'NAME') =>
  block.querySelector(`:scope > field[name="${name}"]`)
const find_mutation = (block: Element) => block.querySelector(':scope > mutation')

export function write_name(block: Element, name: string): void {
  const field = find_field(block)
  if (field && field.textContent !== name) field.textContent = name
}

function read_id(block: Element): string {
  const id = block.getAttribute('id')
  assert(id !== null)
  return id
}
export function read_name(block: Element): string {
  const name = find_field(block)?.textContent
  assert(name)
  return name
}

function read_params(definition: Element): ProcedureParam[] {
  const blocks = definition.querySelectorAll(`block[type="${PARAM_ON_BLOCK}"]`)
  return Array.from(blocks, (block) => {
    const param_name = find_field(block, 'param_name')?.textContent
    assert(param_name, 'No name field or name on block parameter. ')
    // The definition shows "=" before it.
    const default_value = find_field(block, 'param_default_value')?.textContent?.slice(1)
    return { param_name, default_value: default_value || undefined }
  })
}

/** Of those in the body that give a value. */
const count_returns = (definition: Element): number =>
  definition.querySelectorAll(
    `:scope > statement[name="STACK"] block[type="${RETURN}"] > mutation[items="1"]`,
  ).length
