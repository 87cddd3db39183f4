import type { Tamber } from '../../facade.ts'
import { define_calls } from './callBlocks.ts'
import { type AskForName, type AskForParam, define_definition } from './definitionBlock.ts'
import { define_parameters } from './parameterBlocks.ts'
import type { GetManager, ProcedureManager } from './procedureManager.ts'
import { define_return } from './returnBlock.ts'

/** Defines the blocks of functions. The application asks its users for names and parameters. */
export function register_procedure_blocks(
  tamber: Tamber,
  manager: ProcedureManager | GetManager,
  rename_prompt: AskForName,
  add_param_prompt: AskForParam,
): void {
  const get_manager = typeof manager === 'function' ? manager : () => manager
  define_definition(tamber, get_manager, rename_prompt, add_param_prompt)
  define_return(tamber)
  define_calls(tamber, get_manager)
  define_parameters(tamber)
}
