import type { ProcedureManager } from './procedureManager.ts'
import {
  get_legal_procedure_name,
  type ProcedureCaller,
  type ProcedureRecord,
} from './procedureTypes.ts'

/** The functions and calls of a piece of program, by name and by id. */
interface ReadProcedures {
  procedure_to_add: Map<string, ProcedureRecord>
  callers_to_add: Map<string, ProcedureCaller>
}

/** Makes pasted functions and calls known; tells which names were taken, and what stands for them. */
export function add_procedure_and_generate_rename_map({
  procedure_manager: manager,
  procedure_to_add,
  callers_to_add,
}: ReadProcedures & { procedure_manager: ProcedureManager }): Map<string, string> {
  const renamed = new Map<string, string>()
  for (const [name, record] of procedure_to_add) {
    const callers = record.callers_id.flatMap((id) => callers_to_add.get(id) ?? [])
    const known = record.def_id ? manager.get_procedure_by_def(record.def_id) : undefined
    if (known || !record.def_id) {
      // Pasted calls are built with the parameters of the function that comes with them.
      if (known && !record.disabled) known.params = record.params
      const isNew = !known && !manager.procedures.has(name)
      for (const { id, call_type } of callers) {
        manager.add_caller(known?.name ?? name, id, call_type)
      }
      // Only the calls tell how many arguments they have.
      if (isNew) manager.procedures.get(name)?.params.push(...record.params)
      continue
    }
    if (manager.procedures.has(name)) {
      const legal = get_legal_procedure_name(name, manager.get_occupied_procedure_names())
      record.name = legal
      record.base_name = legal
      for (const caller of callers) caller.proc_name = legal
      renamed.set(name, legal)
    }
    manager.procedures.set(record.name, record)
    for (const caller of callers) manager.callers.set(caller.id, caller)
  }
  return renamed
}
