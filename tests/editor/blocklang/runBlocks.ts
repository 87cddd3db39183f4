// Compiles blocks and runs their program in the player. It needs no page.
import { vi } from 'vitest'

import { getBlockSnippetGenerator } from '#editor/blocklang/blockLanguage.ts'
import { registerBlockLanguage } from '#editor/registerBlockLanguage.ts'
import { ToviExtension } from '#player/device/extension/toviExtension.ts'

import { type SavedBlock, savedBlocks } from '../../../samples/source/savedBlocks.ts'
import { runProgram, watchLog } from '../../player/openWork.ts'

registerBlockLanguage()
const host = getBlockSnippetGenerator()
host.setDynamicValue('__CURRENT_SCREEN_ID__', 'SCREEN_1')

/** The program text of blocks that lie on the workspace, or in a stack. */
export const compile = (...stacks: (SavedBlock | SavedBlock[])[]): string =>
  host.workspaceToCode(savedBlocks(...stacks))

/** Runs the stack next to the app's functions, and gives what it prints. */
export async function printsOf(stack: SavedBlock[], ...functions: SavedBlock[]): Promise<string[]> {
  const log = watchLog()
  await run(`${compile(...functions)}\nreturn (async () => {\n${compile(stack)}})()`)
  return log.map(({ message }) => message.trim())
}

/** What a value block gives. */
export const valueOf = (value: SavedBlock): Promise<unknown> =>
  run(
    `return (async () => {\nreturn ${compile({ ...value, more: { ...value.more, is_output: true } })}})()`,
  )

async function run(program: string): Promise<unknown> {
  vi.useFakeTimers()
  try {
    const ended = runProgram(program, ToviExtension) as Promise<unknown>
    // Whoever awaits it hears of a failure; until then it is no unhandled one.
    ended.catch(() => {})
    await vi.runAllTimersAsync()
    return await ended
  } finally {
    vi.useRealTimers()
  }
}
