import {
  type BlockSvg,
  check_context,
  count_returns,
  get_legal_procedure_name,
  type I,
  PROCEDURE_BLOCK_INPUT_NAMES,
  PROCEDURE_BLOCK_TYPES,
  type ProcedureManager,
  read_params,
  Tamber,
  withoutEvents,
} from '#blocks/tamber.ts'
import type { JSONOp } from 'ot-json1'

import { BasePlugin, type ElementEvent } from './basePlugin.ts'
import { soundBlocks } from './screenBlocks.ts'
import { findCalled, isCall } from './soundFunctions.ts'

const { DEF, CALL_RETURN, CALL_NORETURN, PARAM_ON_BLOCK } = PROCEDURE_BLOCK_TYPES
const { ARG_PREFIX } = PROCEDURE_BLOCK_INPUT_NAMES
const NAMED_TYPES: string[] = [DEF, CALL_RETURN, CALL_NORETURN]

/** Keeps the functions of each screen in step with what others do to its blocks, shown or not. */
export class ProcedurePlugin extends BasePlugin {
  /** A function or call that gets its name in the gesture that makes it is told with that name. */
  override before_handle_event_group(events: ElementEvent[]): void {
    const created = new Map<string, I.BlockJson>()
    const others = events.filter((event) => {
      const id = event.get_block_id()
      if (event.type === 'create') {
        const record = event.get_element_json().blocks[id]
        if (record && NAMED_TYPES.includes(record.type)) created.set(id, record)
      }
      const record = created.get(id)
      const isNaming =
        event.type === 'change' && ['procedure_rename', 'field'].includes(event.element)
      if (!record || !isNaming) return true
      const name = event.get_new_value()
      if (typeof name === 'string') record.fields.NAME = name
      return false
    })
    events.splice(0, Infinity, ...others)
  }

  /** The blocks have the operation already. They tell more: others may have changed them at the same time. */
  analyze_op_and_update(_op: JSONOp, json: I.WorkspaceJson, manager: ProcedureManager): void {
    followFunctions(soundBlocks(json), manager)
  }
}

/** Everybody has to know the same functions: calls are built with their names and parameters. */
export function followFunctions(json: I.WorkspaceJson, manager: ProcedureManager): void {
  try {
    follow(json, manager)
  } catch (error) {
    // One bad function must not keep the screen from following.
    console.error(error)
  }
}

function follow(json: I.WorkspaceJson, manager: ProcedureManager): void {
  const { blocks } = json
  for (const { def_id } of [...manager.get_procedures().values()]) {
    if (!blocks[def_id]) manager.delete_procedure_def(def_id)
  }
  for (const id of manager.get_callers().keys()) if (!blocks[id]) manager.delete_caller(id)

  const records = Object.values(blocks)
  const definitions = records.filter(({ type, fields }) => type === DEF && fields.NAME)
  nameFunctions(definitions, manager)
  for (const { id } of definitions) {
    Object.assign(manager.get_procedure_by_def(id)!, {
      disabled: false,
      valid: true,
      params: read_params(json, id),
      return_count: count_returns(json, id),
    })
  }
  for (const record of records) if (isCall(record)) followCall(record, json, manager)
}

function nameFunctions(definitions: I.BlockJson[], manager: ProcedureManager): void {
  const renamed = definitions.filter(({ id, fields }) => {
    const known = manager.get_procedure_by_def(id) ?? manager.add_procedure_def(id, id)
    // Names may have changed hands: first all of them are given up.
    if (known.name !== fields.NAME) manager.rename_procedure(known.name, id)
    return known.name === id
  })
  for (const { id, fields } of renamed) {
    const name = fields.NAME!
    // One whose definition is gone.
    const other = manager.get_procedure_by_name(name)
    if (other) {
      const names = manager.get_all_procedure_names()
      manager.rename_procedure(name, get_legal_procedure_name(name, names))
    }
    manager.rename_procedure(id, name)
  }
}

function followCall(call: I.BlockJson, json: I.WorkspaceJson, manager: ProcedureManager): void {
  const called = findCalled(json, call)
  const record = findProcedure(called, call, manager)
  const caller = manager.get_callers().get(call.id)
  if (caller && caller.proc_name !== record.name) {
    const former = manager.get_procedure_by_name(caller.proc_name)
    if (former) former.callers_id = former.callers_id.filter((id) => id !== call.id)
    record.callers_id.push(call.id)
    caller.proc_name = record.name
  }
  manager.add_caller(record.name, call.id, call.type === CALL_RETURN ? 'call_return' : 'call')
  if (json.blocks[called]) return
  // Without its definition only the calls tell.
  record.params = Array.from(
    { length: countArguments(Object.keys(call.shadows)) },
    (_, index) => record.params[index] ?? { param_name: '' },
  )
}

function findProcedure(called: string, { fields }: I.BlockJson, manager: ProcedureManager) {
  const known = manager.get_procedure_by_def(called) ?? manager.get_procedure_by_name(called)
  if (known) return known
  const name = fields.NAME!
  const record = manager.add_procedure(manager.get_procedure_by_name(name) ? called : name)
  if (called !== name) record.def_id = called
  return record
}

/** Also the counter of a loop, and the like. */
export const isParameter = (block: BlockSvg | undefined): boolean => block?.element_type === 'param'

const countArguments = (inputs: string[]) =>
  inputs.filter((name) => name.startsWith(ARG_PREFIX)).length

/** What an operation brings about without naming it, on the page. */
export function showConsequences({ blocks, comments }: I.WorkspaceJson): void {
  withoutEvents(() => {
    for (const record of Object.values(blocks)) {
      const call =
        NAMED_TYPES.includes(record.type) && Tamber.mainWorkspace?.get_block_by_id(record.id)
      if (!call) continue
      call.set_field_value(record.fields.NAME!, 'NAME')
      if (!isCall(record)) continue
      call.set_disabled(record.disabled)
      const inputs = call.inputList.map(({ name }) => name)
      if (countArguments(inputs) !== countArguments(Object.keys(record.shadows))) {
        call.string_to_mutation(record.mutation)
      }
    }
    for (const block of Tamber.mainWorkspace?.get_all_blocks() ?? []) {
      if (isParameter(block)) block.set_disabled(!check_context(block))
    }
    // Their inputs are gone, or hold others.
    for (const block of Tamber.mainWorkspace?.get_top_blocks() ?? []) {
      if (block.is_shadow() || block.type === PARAM_ON_BLOCK) block.dispose()
    }
    for (const { id, auto_layout } of Object.values(comments)) {
      Tamber.mainWorkspace?.workspace_comment_db.get(id)?.set_auto_layout(auto_layout ?? true)
    }
  })
}
