export const PROCEDURE_BLOCK_TYPES = {
  DEF: 'procedures_2_defnoreturn',
  RETURN: 'procedures_2_return_value',
  CALL_RETURN: 'procedures_2_callreturn',
  CALL_NORETURN: 'procedures_2_callnoreturn',
  /** As the definition lists it. */
  PARAM_ON_BLOCK: 'procedures_2_stable_parameter',
  /** As the function's body reads it. */
  PARAM: 'procedures_2_parameter',
} as const

export const PROCEDURE_BLOCK_INPUT_NAMES = {
  DEF_MUTATOR: 'PROCEDURES_2_DEFNORETURN_MUTATOR',
  DEF_STATEMENT: 'STACK',
  RETURN_VALUE: 'VALUE',
  RETURN_MUTATOR: 'PROCEDURES_2_DEFRETURN_RETURN_MUTATOR',
  /** A number from 0 follows. */
  PARAM_PREFIX: 'PARAMS',
  ARG_PREFIX: 'ARG',
} as const

export const PROCEDURE_BLOCK_FIELD_NAMES = {
  PROCEDURE_NAME: 'NAME',
  PARAM_NAME: 'param_name',
  PARAM_DEFAULT_VALUE: 'param_default_value',
} as const

/** Where the parameters of a function may be read: in its body. */
export const PROCEDURE_CONTEXT = 'PROCEDURE_CONTEXT'

export interface ProcedureParam {
  param_name: string
  default_value?: string | undefined
}

export const is_param = (value: unknown): value is ProcedureParam =>
  typeof value === 'object' && value !== null && 'param_name' in value

/** What happens to the parameters of a function, and to the arguments of its calls. */
export type ParamChange = 'increase' | 'decrease'

export interface ProcedureRecord {
  /** "" while no definition is known. */
  def_id: string
  /** Without a definition: its calls can't run. */
  disabled: boolean
  name: string
  params: ProcedureParam[]
  /** Of every call that there ever was. */
  callers_id: string[]
  /** How many returns in the body give a value. */
  return_count: number
  /** False while nothing refers to it; then it waits under its definition's id. */
  valid: boolean
  /** The name to come back under. */
  base_name: string
  created_timestamp: number
}

export interface ProcedureCaller {
  id: string
  proc_name: string
  call_type: 'call' | 'call_return'
  /** Its block was deleted. */
  disabled: boolean
}

/** Counts a name up until nothing else has it. */
export function get_legal_procedure_name(name: string, occupied: readonly string[]): string {
  const taken = new Set(occupied)
  let legal = name
  while (taken.has(legal)) {
    const digits = /\d*$/.exec(legal)![0]
    legal = digits ? legal.slice(0, -digits.length) + next_number(digits) : `${legal}1`
  }
  return legal
}

/** Long runs of digits hold more than a number can: they are counted in two parts. */
function next_number(digits: string): string {
  if (digits.length <= 15) return String(Number(digits) + 1)
  const high = Number(digits.slice(0, 15))
  const low = digits.slice(15)
  const next = String(Number(low) + 1)
  return next.length > low.length ? `${high + 1}${next.slice(1)}` : `${high}${next}`
}
