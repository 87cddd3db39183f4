// The blocks of the editor, and what the toolbox and the compiler need of them.
import { controlBlocks } from './groups/control.ts'
import { dateBlocks } from './groups/dates.ts'
import { dictionaryBlocks } from './groups/dictionaries/dictionaries.ts'
import { eventBlocks } from './groups/events.ts'
import { listBlocks } from './groups/lists/lists.ts'
import { operatorBlocks } from './groups/operators.ts'
import { phoneBlocks } from './groups/phone.ts'
import { procedureBlocks } from './groups/procedures.ts'
import { screenBlocks } from './groups/screens.ts'
import { variableBlocks } from './groups/variables.ts'
import { widgetBlocks } from './groups/widgets/definitions.ts'

export { getBlockMessages } from './messages/blockMessages.ts'
export { getBlockSnippetGenerator } from './registry/snippetHost.ts'
export { getBlockXMLRecord } from './registry/toolboxXml.ts'

/** In the order in which they are registered: of two entries for one block the later one counts. */
export const languageGroups = [
  phoneBlocks,
  screenBlocks,
  controlBlocks,
  variableBlocks,
  listBlocks,
  dictionaryBlocks,
  eventBlocks,
  operatorBlocks,
  procedureBlocks,
  dateBlocks,
  widgetBlocks,
]
