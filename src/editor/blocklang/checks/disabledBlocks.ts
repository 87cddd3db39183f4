import type { BlockSvg, I } from '#blocks/tamber.ts'

import { getBlockById } from '../workspaces/blockQueries.ts'
import { CodeCheckError, type CodeCheckErrorType } from './codeCheckError.ts'

/**
 * Throws for the first disabled block that a handler or function would run: a call of a function that
 * is gone, or a parameter in a place that doesn't have it. Only the screen on show is looked at.
 */
export function checkDisabledBlocks(json: I.WorkspaceJson, screenId: string): void {
  for (const id of Object.keys(json.blocks)) {
    const block = getBlockById(id)
    const type =
      block?.disabled && block.get_top_parent().is_starting_block() ? getFault(block) : undefined
    if (type) throw new CodeCheckError(type, screenId, id)
  }
}

function getFault({ type, element_type }: BlockSvg): CodeCheckErrorType | undefined {
  if (type === 'procedures_2_callnoreturn') return 'FUNCTION_IS_UNDEF'
  if (type === 'procedures_2_callreturn') return 'NO_RETURN_FUNCTION'
  if (element_type !== 'param') return undefined
  return type === 'procedures_2_parameter' ? 'PARAMETER_NOT_IN_FUNCTION' : 'PARAM_NOT_IN_CONTEXT'
}
