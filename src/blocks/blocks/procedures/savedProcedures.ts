// What the readers of both formats share.
import { add_procedure_and_generate_rename_map } from './mergeProcedures.ts'
import type { ProcedureManager } from './procedureManager.ts'
import {
  PROCEDURE_BLOCK_TYPES,
  type ProcedureCaller,
  type ProcedureParam,
  type ProcedureRecord,
} from './procedureTypes.ts'

const { DEF, CALL_RETURN, CALL_NORETURN } = PROCEDURE_BLOCK_TYPES

/** A definition, or a call, as it is saved. */
export type SavedProcedure =
  | { kind: 'def'; id: string; name: string; params: ProcedureParam[]; return_count: number }
  | {
      kind: ProcedureCaller['call_type']
      id: string
      name: string
      params: ProcedureParam[]
      /** "" when the call names none. */
      def_id: string
    }

export const is_call_type = (type: string | null): boolean =>
  type === CALL_RETURN || type === CALL_NORETURN
export const get_call_type = (type: string | null): ProcedureCaller['call_type'] =>
  type === CALL_RETURN ? 'call_return' : 'call'

/** Each is made known before the next one is read. */
export function register_all(manager: ProcedureManager, found: Iterable<SavedProcedure>): void {
  for (const each of found) {
    const { kind, id, name, params } = each
    if (kind === 'def') {
      const record = manager.add_procedure_def(name, id)
      record.params = params
      record.return_count = each.return_count
    } else {
      if (!manager.get_procedure_by_name(name)) {
        const record = manager.add_procedure_def(name, '')
        record.params = params
        record.disabled = true
      }
      manager.add_caller(name, id, kind)
    }
  }
}

/** Makes them known under names that are free; gives the names that had to change. */
export function merge_all(
  manager: ProcedureManager,
  found: Iterable<SavedProcedure>,
): Map<string, string> {
  const procedure_to_add = new Map<string, ProcedureRecord>()
  const callers_to_add = new Map<string, ProcedureCaller>()
  for (const each of found) {
    const { kind, id, name, params } = each
    const def_id = kind === 'def' ? id : each.def_id
    const record = procedure_to_add.get(name) ?? make_record(name, def_id, params)
    procedure_to_add.set(name, record)
    if (kind === 'def') {
      Object.assign(record, { def_id, disabled: false, params, return_count: each.return_count })
    } else {
      callers_to_add.set(id, { id, proc_name: name, call_type: kind, disabled: false })
      record.callers_id.push(id)
    }
  }
  return add_procedure_and_generate_rename_map({
    procedure_manager: manager,
    procedure_to_add,
    callers_to_add,
  })
}

const make_record = (name: string, def_id: string, params: ProcedureParam[]): ProcedureRecord => ({
  def_id,
  disabled: true,
  name,
  params,
  callers_id: [],
  return_count: 0,
  valid: true,
  base_name: name,
  created_timestamp: Date.now(),
})

/** Gives the ids of the definitions among them that were known. */
export function delete_all(
  manager: ProcedureManager,
  blocks: Iterable<{ type: string; id: string }>,
): string[] {
  const deleted: string[] = []
  for (const { type, id } of blocks) {
    if (type === DEF) {
      const record = manager.delete_procedure_def(id)
      if (record) deleted.push(record.def_id)
    } else if (is_call_type(type)) {
      manager.delete_caller(id)
    }
  }
  return deleted
}
