// Turns the blocks of screens into the program that the player runs. It needs no page.
import { editorStore } from '#editor/store/editorStore.ts'
import { selectGlobalWidgetIds } from '#editor/store/selectors.ts'
import type { ScreenRecord } from '#work/records.ts'

import { getTopBlockMap } from '../blockConfigs.ts'
import { checkDisabledBlocks } from '../checks/disabledBlocks.ts'
import { brokenBlock, checkGeneratedCode, type ProcedureNotes } from '../checks/generatedCode.ts'
import { procedureFunctionName } from '../program/procedureNames.ts'
import { getBlockSnippetGenerator } from '../registry/snippetHost.ts'
import { type WorkspaceData, workspaces } from './workspaceData.ts'

export { checkDisabledBlocks }

let currentProjectId = '__NOT_EXIST__'
export const getCurrentProjectId = (): string => currentProjectId
export const setCurrentProjectId = (id: string): void => {
  currentProjectId = id
}

/** Throws the first fault of any screen. With `check` that may also be a disabled block. */
export function generateAllWorkspaceCodes(screens: readonly ScreenRecord[], check = false): string {
  return Array.from(workspaces.keys(), (screenId) => {
    const screen = screens.find(({ id }) => id === screenId)
    if (!screen) throw new Error('Screen not exists')
    return generateWorkspaceCode(currentProjectId, screen, check)
  }).join('\n')
}

/** The screen's functions, then its handlers. */
export function generateWorkspaceCode(
  projectId: string,
  screen: ScreenRecord,
  check: boolean,
): string {
  const workspace = workspaces.get(screen.id)
  if (!workspace) return ''
  const json = workspace.getWorkspaceJson()
  if (check) checkDisabledBlocks(json, screen.id)

  const host = getBlockSnippetGenerator()
  host.setDynamicValue('__CURRENT_SCREEN_ID__', screen.id)
  host.setDynamicValue('__CURRENT_PROJECT_ID__', projectId)
  const write = (isWanted: (type: string) => boolean) => {
    try {
      return host.workspaceToCode(json, isWanted)
    } catch (error) {
      console.error(error)
      throw brokenBlock(screen, (error as { block_id?: string }).block_id)
    }
  }
  const hatTypes = getTopBlockMap()
  const hats = write((type) => hatTypes.has(type))
  const procedures = write((type) => type === 'procedures_2_defnoreturn')
  const notes = noteProcedures(workspace)
  checkGeneratedCode(hats, procedures, notes, screen, selectGlobalWidgetIds(editorStore.getState()))
  return `${procedures}\n${hats}`
}

const noteProcedures = (workspace: WorkspaceData): ProcedureNotes =>
  new Map(
    Array.from(workspace.getProcedureManager().get_procedures(), ([name, record]) => [
      procedureFunctionName(name, workspace.getScreenId()),
      { blockId: record.def_id, hasReturn: record.return_count > 0, consistentReturn: true },
    ]),
  )
