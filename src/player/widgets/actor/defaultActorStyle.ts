import type { ActorStyle } from './actorModel.ts'
// Inside the script: a page from a file may not read the pixels of another file.
import source from './defaultActor.png?inline'

/** Every actor can wear it, and does so until it has a style of its own. */
export const DEFAULT_ACTOR_STYLE: ActorStyle = { id: 'STYLE_DEFAULT_STYLE_ID', source }
