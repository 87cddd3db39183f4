// The app's own functions: the library has their blocks, the editor asks for names.
import { isValidIdentifier } from '#base/names.ts'
import {
  PROCEDURE_BLOCK_TYPES,
  type ProcedureParam,
  register_default_procedure_events,
  register_procedure_blocks,
  Tamber,
  type WorkspaceSvg,
} from '#blocks/tamber.ts'
import { showCommonInputDialog } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'

import { getCurrentProcedureManager } from '../workspaces/shownScreen.ts'

const MAX_LENGTH = 20
const RESERVED_NAMES = ['函数', '函數', 'function']

export function registerEditorProcedureBlocks(workspace: WorkspaceSvg): void {
  // These blocks stay registered when the workspace goes.
  if (!Tamber.Blocks[PROCEDURE_BLOCK_TYPES.DEF]) {
    register_procedure_blocks(
      Tamber,
      getCurrentProcedureManager,
      showProcedureRenameDialog,
      showAddParameterDialog,
    )
  }
  workspace.register_toolbox_category_callback('PROCEDURE', () =>
    getCurrentProcedureManager().get_all_procedures_xml(),
  )
  register_default_procedure_events(workspace, getCurrentProcedureManager)
}

/** Gives nothing when the function keeps its name. */
export async function showProcedureRenameDialog(definitionId: string): Promise<string | undefined> {
  const manager = getCurrentProcedureManager()
  const name = manager.get_procedure_by_def(definitionId)?.name
  if (name === undefined) return undefined
  const answer = await ask({
    title: 'procedureDialogTitle',
    placeholder: 'procedureDialogPlaceholder',
    defaultValue: name,
    validator(text) {
      if (!text) return 'emptyProcedureName'
      const isTaken = text !== name && manager.get_occupied_procedure_names().includes(text)
      if (isTaken) return 'procedureNameExists'
      return (
        findFault(text) ?? (RESERVED_NAMES.includes(text) ? 'preservedProcedureName' : undefined)
      )
    },
  })
  return answer === name ? undefined : answer
}

export async function showAddParameterDialog(
  definitionId: string,
): Promise<ProcedureParam | undefined> {
  const procedure = getCurrentProcedureManager().get_procedure_by_def(definitionId)
  if (!procedure) throw new Error('Trying to add param to undefined procedure')
  const names = procedure.params.map(({ param_name }) => param_name)
  const answer = await ask({
    title: 'parameterDialogTitle',
    placeholder: 'parameterDialogPlaceholder',
    validator(text) {
      if (!text) return 'emptyParameterName'
      return names.includes(text) ? 'parameterExists' : findFault(text)
    },
  })
  return answer ? { param_name: answer } : undefined
}

function findFault(name: string): string | undefined {
  if (/^[\d_]/.test(name)) return 'invalidVariableFirstChar'
  return isValidIdentifier(name) ? undefined : 'invalidVariableName'
}

type Question = Omit<Parameters<typeof showCommonInputDialog>[0], 'maxLength'>

/** Gives nothing when the user cancels. */
const ask = (question: Question): Promise<string | undefined> =>
  new Promise((resolve) => {
    dispatchEditorAction(
      showCommonInputDialog({
        ...question,
        maxLength: MAX_LENGTH,
        confirmCallback: resolve,
        cancelCallback: () => resolve(undefined),
      }),
    )
  })
