import { makeEffects } from '#stage/effects/effectFilters.ts'
import { SceneTransition } from '#stage/sceneTransition.ts'

import { ActorDialogManager } from './actorDialogManager.ts'
import type { HostMakers } from './rumpleStage.ts'

/** For a stage that can do everything. The phone's pages must not load this file. */
export const allMakers = {
  effects: makeEffects,
  transition: (app) => new SceneTransition(app),
  actor_dialog_manager: ({ app, data }) => new ActorDialogManager(app, data),
} satisfies HostMakers
