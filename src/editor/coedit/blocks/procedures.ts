import {
  count_returns,
  type I,
  PROCEDURE_BLOCK_INPUT_NAMES,
  PROCEDURE_BLOCK_TYPES,
  type ProcedureManager,
  read_params,
} from '#blocks/tamber.ts'
import type { JSONOp } from 'ot-json1'

import { BasePlugin, type ElementEvent } from './basePlugin.ts'
import {
  analyze_path,
  decompose_and_sort_op,
  EventType,
  type OpComponentItem,
  type Phase,
} from './blockPaths.ts'
import { soundBlocks } from './screenBlocks.ts'

const { DEF, CALL_RETURN, CALL_NORETURN } = PROCEDURE_BLOCK_TYPES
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

  /** The blocks have the operation already. */
  analyze_op_and_update(op: JSONOp, json: I.WorkspaceJson, manager: ProcedureManager): void {
    const { pick_ops, drop_ops } = decompose_and_sort_op(op)
    const counts = new Map<string, number>()
    const count = ({ path }: OpComponentItem, phase: Phase, kind: EventType, change: number) => {
      const { event_type, normalized_path } = analyze_path(phase, path) ?? {}
      const id = normalized_path?.target_id ?? ''
      if (event_type === kind) counts.set(id, (counts.get(id) ?? 0) + change)
    }
    for (const item of pick_ops) count(item, 'pick', EventType.DELETE_BLOCK, -1)
    for (const item of drop_ops) count(item, 'drop', EventType.CREATE_BLOCK, 1)
    for (const [id, change] of counts) {
      if (change < 0) handle_delete(id, manager)
      else if (change > 0) attempt(() => handle_create(json.blocks[id], manager))
    }
    followDefinitions(soundBlocks(json), manager)
  }
}

/**
 * Simultaneous edits may have changed more of a function than one of them tells. Everybody has to know the
 * same parameters: calls are built with one argument for each.
 */
export function followDefinitions(json: I.WorkspaceJson, manager: ProcedureManager): void {
  const records = Object.values(json.blocks)
  for (const record of records) {
    if (record.type === DEF) attempt(() => reload(record, json, manager))
  }
  for (const record of records) {
    const { id, type, shadows } = record
    if (type !== CALL_RETURN && type !== CALL_NORETURN) continue
    if (!manager.get_callers().has(id)) attempt(() => handle_create(record, manager))
    const called = manager.get_procedure_by_caller_id(id)
    if (!called || json.blocks[called.def_id]) continue
    // Without its definition only the calls tell.
    const { length } = Object.keys(shadows).filter((name) => name.startsWith(ARG_PREFIX))
    const { params } = called
    called.params = Array.from({ length }, (_, index) => params[index] ?? { param_name: '' })
  }
}

function handle_create(record: I.BlockJson | undefined, manager: ProcedureManager): void {
  if (!record || !NAMED_TYPES.includes(record.type)) return
  const { id, type } = record
  const name = read_name(record)
  if (type !== DEF) {
    // Two people may have given one name to two functions.
    const def_id = / def_id="([^"]+)"/.exec(record.mutation)?.[1]
    const called = def_id === undefined ? undefined : manager.get_procedure_by_def(def_id)
    manager.add_caller(called?.name ?? name, id, type === CALL_RETURN ? 'call_return' : 'call')
    return
  }
  const known = manager.get_procedure_by_def(id)
  if (!known) {
    manager.add_procedure_def(name, id)
    return
  }
  rename(known.name, name, manager)
  Object.assign(known, { disabled: false, valid: true, base_name: name })
}

function handle_delete(id: string, manager: ProcedureManager): void {
  if (!manager.delete_procedure_def(id)) manager.delete_caller(id)
}

function reload(record: I.BlockJson, json: I.WorkspaceJson, manager: ProcedureManager): void {
  const name = read_name(record)
  const known =
    manager.get_procedure_by_def(record.id) ?? manager.add_procedure_def(name, record.id)
  rename(known.name, name, manager)
  known.params = read_params(json, record.id)
  known.return_count = count_returns(json, record.id)
}

/** Two people may give one name to two functions: then one of them keeps its old one here. */
function rename(old_name: string, name: string, manager: ProcedureManager): void {
  if (!manager.get_procedure_by_name(name)) manager.rename_procedure(old_name, name)
}

function read_name({ id, fields }: I.BlockJson): string {
  if (!fields.NAME) throw new Error(`function block ${id} has no name`)
  return fields.NAME
}

/** One bad function must not keep the screen from following. */
function attempt(update: () => void): void {
  try {
    update()
  } catch (error) {
    console.error(error)
  }
}
