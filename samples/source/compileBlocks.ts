/*
 * Turns the block workspace of one screen into program text by passing it through the editor's
 * shared workspaceManager.
 */
import type { I } from '#blocks/tamber.ts'
import { takeProgramRules } from '#editor/blocklang/checks/generatedCode.ts'
import { lintGeneratedCode } from '#editor/blocklang/checks/programRules.ts'
import { workspaceManager } from '#editor/blocklang/workspaces/workspaceManager.ts'
import { registerBlockLanguage } from '#editor/registerBlockLanguage.ts'
import type { ScreenRecord } from '#work/records.ts'

/** The program of a screen, as the editor writes it. */
export function compileBlocks(screen: ScreenRecord, workspaceJson: I.WorkspaceJson): string {
  registerBlockLanguage()
  takeProgramRules(lintGeneratedCode)
  // The manager outlives a call, so workspaces of an earlier screen must go before this one is
  // added.
  workspaceManager.clearAll()
  workspaceManager.addWorkspaceData({ screenId: screen.id, workspaceJson })
  return workspaceManager.generateAllWorkspaceCodes([screen], true)
}
