import { loadPart } from '#base/loaders.ts'
import { toPlayerMessageKey } from '#base/messages.ts'
import { runtimeLog } from '#player/core/runtimeLog.ts'
import type { ScreenRecord } from '#work/records.ts'

import { CodeCheckError } from './codeCheckError.ts'
import type { lintGeneratedCode } from './programRules.ts'

let lint: typeof lintGeneratedCode | undefined

/**
 * Wait for them before any program is made: they bring a large library along. False when they can't be had now.
 * Programs then go unchecked.
 */
export async function loadProgramRules(): Promise<boolean> {
  try {
    takeProgramRules((await loadPart(import('./programRules.ts'))).lintGeneratedCode)
    return true
  } catch (error) {
    console.error(error)
    lint ??= () => []
    return false
  }
}

/** For programs that can't wait. */
export function takeProgramRules(rules: typeof lintGeneratedCode): void {
  lint = rules
}

/** What is known of a screen's functions, by their names in the program. */
export type ProcedureNotes = Map<
  string,
  { blockId: string; hasReturn: boolean; consistentReturn: boolean }
>

/** The app would die at its start: one screen can't be left out of the program. */
export const brokenBlock = ({ id, title }: ScreenRecord, blockId: string | undefined) =>
  new CodeCheckError('BROKEN_BLOCK', id, blockId, new Map([['screen', title]]))

/** Throws the first fault that stops the program, and warns of blocks whose widget is gone. */
export function checkGeneratedCode(
  hats: string,
  procedures: string,
  notes: ProcedureNotes,
  screen: ScreenRecord,
  globalWidgetIds: readonly string[],
): void {
  const misplaced = /return \/\* blockId=(\w+);blockType=procedures_2_return_value/.exec(hats)
  if (misplaced) throw new CodeCheckError('RETURN_NOT_IN_FUNCTION', screen.id, misplaced[1])

  if (!lint) throw new Error('the rules for programs are not loaded')
  const { widgetIds, invisibleWidgetIds } = screen
  const known = new Set([...widgetIds, ...invisibleWidgetIds, ...globalWidgetIds])
  for (const finding of lint(`${hats}\n${procedures}`.trimStart(), known)) {
    switch (finding.rule) {
      case 'consistent-return': {
        const note = notes.get(finding.functionName)
        if (note) note.consistentReturn = false
        break
      }
      case 'no-syntax-error':
        throw brokenBlock(screen, finding.block.get('blockId'))
      case 'no-loop-control-outside-loop': {
        const { block } = finding
        throw new CodeCheckError('LOOP_CONTROL_NOT_IN_LOOP', screen.id, block.get('blockId'), block)
      }
      case 'widgets-must-exists':
        runtimeLog.push({
          type: 'warning',
          message: toPlayerMessageKey('widgetNotExists'),
          screenId: screen.id,
          blockId: finding.block.get('blockId'),
        })
    }
  }
}
