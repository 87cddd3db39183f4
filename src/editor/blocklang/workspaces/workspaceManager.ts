import * as blockQueries from './blockQueries.ts'
import * as compiler from './compile.ts'
import { replaceReturningFieldValues } from './returningFields.ts'
import * as shownScreen from './shownScreen.ts'
import * as storedBlocks from './storedBlocks.ts'
import * as warningAnimation from './warningAnimation.ts'
import { workspaceEventBus } from './workspaceEvents.ts'

/** All that the editor does with the blocks of a project's screens. */
export const workspaceManager = {
  ...shownScreen,
  ...storedBlocks,
  ...compiler,
  ...blockQueries,
  ...warningAnimation,
  replaceReturningFieldValues,
  eventBus: workspaceEventBus,
}
