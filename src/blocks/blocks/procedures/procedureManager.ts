import { assert } from '#blocks/core/util/assert.ts'
import type { WorkspaceJson } from '#blocks/core/workspaceJson.ts'

import { load_from_json } from './procedureJson.ts'
import {
  get_legal_procedure_name,
  type ProcedureCaller,
  type ProcedureParam,
  type ProcedureRecord,
} from './procedureTypes.ts'

/** The functions of one program and their calls, by names that no two share. */
export class ProcedureManager {
  readonly procedures = new Map<string, ProcedureRecord>()
  readonly callers = new Map<string, ProcedureCaller>()
  readonly caller_disable_callback:
    | ((name: string, disabled: boolean, return_disabled: boolean) => void)
    | undefined
  readonly param_update_callback:
    | ((change: 'increase' | 'decrease', name: string, param: ProcedureParam) => void)
    | undefined
  readonly rename_procedure_callback: ((old_name: string, new_name: string) => void) | undefined

  constructor(
    caller_disable_callback?: ProcedureManager['caller_disable_callback'],
    param_update_callback?: ProcedureManager['param_update_callback'],
    rename_procedure_callback?: ProcedureManager['rename_procedure_callback'],
  ) {
    this.caller_disable_callback = caller_disable_callback
    this.param_update_callback = param_update_callback
    this.rename_procedure_callback = rename_procedure_callback
  }

  load_from_json(json: WorkspaceJson, should_rename: false): WorkspaceJson {
    return load_from_json(this, json, should_rename)
  }

  add_procedure(name: string): ProcedureRecord {
    assert(!this.procedures.has(name), 'Duplicated procedure name')
    const record: ProcedureRecord = {
      def_id: '',
      disabled: true,
      name,
      params: [],
      callers_id: [],
      return_count: 0,
      valid: false,
      base_name: name,
      created_timestamp: Date.now(),
    }
    this.procedures.set(name, record)
    return record
  }
  add_procedure_def(name: string, def_id: string): ProcedureRecord {
    let record = this.procedures.get(name)
    if (record?.def_id && record.def_id !== def_id) {
      const legal = get_legal_procedure_name(`${name}%1`, this.get_occupied_procedure_names())
      console.warn(`Procedure ${name} def exists. Renaming block [${def_id}] to ${legal}`)
      record = this.add_procedure(legal)
    }
    record ??= this.add_procedure(name)
    record.def_id = def_id
    record.disabled = false
    if (!record.valid) this.soft_recover(record)
    return record
  }
  /** The name may also be the id of the definition. */
  add_caller(name: string, id: string, call_type: ProcedureCaller['call_type']): ProcedureCaller {
    const record =
      this.procedures.get(name) ?? this.get_procedure_by_def(name) ?? this.add_procedure(name)
    if (!record.valid) this.soft_recover(record)
    let caller = this.callers.get(id)
    if (caller) {
      caller.disabled = false
    } else {
      caller = { id, proc_name: record.name, call_type, disabled: false }
      this.callers.set(id, caller)
      record.callers_id.push(id)
    }
    return caller
  }

  delete_procedure_def(def_id: string): ProcedureRecord | undefined {
    const record = this.get_procedure_by_def(def_id)
    if (!record) return undefined
    record.disabled = true
    this.#soft_delete_if_unused(record)
    return record
  }
  delete_caller(id: string): ProcedureCaller | undefined {
    const caller = this.callers.get(id)
    if (!caller) return undefined
    const record = this.procedures.get(caller.proc_name)
    assert(record !== undefined)
    caller.disabled = true
    this.#soft_delete_if_unused(record)
    return caller
  }
  #soft_delete_if_unused(record: ProcedureRecord): void {
    const isCalled = record.callers_id.some((id) => !this.callers.get(id)?.disabled)
    if (record.disabled && record.valid && !isCalled) this.soft_delete(record)
  }
  /** Frees the name. Undo and pasting may bring the function back. */
  soft_delete(record: ProcedureRecord): void {
    const { name, def_id, callers_id } = record
    // All who share the program must come to the same one.
    this.rename_procedure(name, def_id || callers_id[0] || name)
    record.valid = false
    record.base_name = name
  }
  soft_recover(record: ProcedureRecord): void {
    const { name, base_name } = record
    if (base_name !== name) {
      const legal = get_legal_procedure_name(base_name, this.get_occupied_procedure_names())
      this.rename_procedure(name, legal)
    }
    record.valid = true
  }
  /** Touches no block. */
  rename_procedure(old_name: string, new_name: string): string {
    const record = this.procedures.get(old_name)
    assert(record !== undefined)
    record.name = new_name
    record.base_name = new_name
    this.procedures.delete(old_name)
    this.procedures.set(new_name, record)
    for (const id of record.callers_id) {
      const caller = this.callers.get(id)
      if (caller) caller.proc_name = new_name
    }
    return new_name
  }

  get_procedures(): Map<string, ProcedureRecord> {
    return this.procedures
  }
  get_procedure_by_name(name: string): ProcedureRecord | undefined {
    return this.procedures.get(name)
  }
  get_procedure_by_def(def_id: string): ProcedureRecord | undefined {
    return [...this.procedures.values()].find((record) => record.def_id === def_id)
  }
  get_all_procedure_names(): string[] {
    return [...this.procedures.keys()]
  }
  get_occupied_procedure_names(): string[] {
    return [...this.procedures.values()].filter(({ valid }) => valid).map(({ name }) => name)
  }
}
