// The blocks of the editor, and what the toolbox and the compiler need of them.
import { controlBlocks } from './groups/control.ts'
import { procedureBlocks } from './groups/procedures.ts'

export { getBlockMessages } from './messages/blockMessages.ts'
export { getBlockSnippetGenerator } from './registry/snippetHost.ts'
export { getBlockXMLRecord } from './registry/toolboxXml.ts'

/** In the order in which they are registered: of two entries for one block the later one counts. */
export const languageGroups = [controlBlocks, procedureBlocks]
