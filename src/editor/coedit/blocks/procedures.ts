import type { JSONOp } from 'ot-json1'

import {
  type BlockSvg,
  check_context,
  get_legal_procedure_name,
  type I,
  PROCEDURE_BLOCK_TYPES,
  type ProcedureManager,
  withoutEvents,
} from '#blocks/tamber.ts'
import { getEditorWorkspace } from '#editor/blocklang/workspaces/editorWorkspace.ts'

import { BasePlugin, type ElementEvent } from './basePlugin.ts'
import { mendBlocks } from './screenBlocks.ts'
import { listFunctions, type SharedFunction } from './sharedFunctions.ts'

const { DEF, CALL_RETURN, CALL_NORETURN, PARAM_ON_BLOCK } = PROCEDURE_BLOCK_TYPES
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
    updateFunctions(mendBlocks(json), manager)
  }
}

/** Everybody has to know the same functions: calls are built with their names and parameters. */
export function updateFunctions(json: I.WorkspaceJson, manager: ProcedureManager): void {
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

  const functions = listFunctions(json)
  nameFunctions(functions, manager)
  for (const { name, isDefined, params, return_count, calls } of functions) {
    const record = manager.get_procedure_by_name(name)!
    Object.assign(record, {
      disabled: !isDefined,
      valid: true,
      params: isDefined ? params : params.map((param, index) => record.params[index] ?? param),
      return_count,
    })
    for (const { id, type } of calls) {
      const caller = manager.get_callers().get(id)
      if (caller && caller.proc_name !== name) {
        const former = manager.get_procedure_by_name(caller.proc_name)
        if (former) former.callers_id = former.callers_id.filter((each) => each !== id)
        record.callers_id.push(id)
        caller.proc_name = name
      }
      manager.add_caller(name, id, type === CALL_RETURN ? 'call_return' : 'call')
    }
  }
}

function nameFunctions(functions: SharedFunction[], manager: ProcedureManager): void {
  const known = functions.map(({ id, name }) => {
    const record = id ? manager.get_procedure_by_def(id) : undefined
    // Names may have changed hands: first all of them are given up.
    if (record && record.name !== name) manager.rename_procedure(record.name, id)
    return record
  })
  for (const [index, { id, name }] of functions.entries()) {
    let record = known[index]
    const other = manager.get_procedure_by_name(name)
    // A function of this name that is only known by its calls may be the same.
    if (other && !record && !(id && other.def_id)) record = other
    else if (other && other !== record) {
      const names = manager.get_all_procedure_names()
      manager.rename_procedure(name, get_legal_procedure_name(name, names))
    }
    record ??= manager.add_procedure(name)
    record.def_id ||= id
    if (record.name !== name) manager.rename_procedure(record.name, name)
  }
}

/** Also the counter of a loop, and the like. */
export const isParameter = (block: BlockSvg | undefined): boolean => block?.element_type === 'param'

/** Shows on the page what an operation brings about without naming it. */
export function showConsequences({ blocks, comments }: I.WorkspaceJson): void {
  withoutEvents(() => {
    for (const { id, type, fields } of Object.values(blocks)) {
      if (!NAMED_TYPES.includes(type)) continue
      getEditorWorkspace()?.get_block_by_id(id)?.set_field_value(fields.NAME!, 'NAME')
    }
    for (const block of getEditorWorkspace()?.get_all_blocks() ?? []) {
      if (isParameter(block)) block.set_disabled(!check_context(block))
    }
    // Left over: their inputs are gone, or hold other blocks.
    for (const block of getEditorWorkspace()?.get_top_blocks() ?? []) {
      if (block.is_shadow() || block.type === PARAM_ON_BLOCK) block.dispose()
    }
    for (const { id, auto_layout } of Object.values(comments)) {
      getEditorWorkspace()
        ?.workspace_comment_db.get(id)
        ?.set_auto_layout(auto_layout ?? true)
    }
  })
}
