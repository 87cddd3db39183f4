import type { BlockContext } from '#player/core/contextStack.ts'

import { quoteJson } from './callTexts.ts'

/** While the code runs, what it reports names the block. As a value it hands on what the code gives. */
export function wrapWithContext(
  code: string,
  { blockId, blockType, screenId }: BlockContext,
  asValue = false,
): string {
  const context = quoteJson({ blockId, blockType, screenId })
  const call = `Tovi.withContextAsync(async ()=> { ${asValue ? 'return' : ''} ${code} }, ${context})`
  return `await ${call}${asValue ? '' : ';'} ${code.endsWith('\n') ? '\n' : ''}`
}
