import { makeEffects } from '#stage/effects/effectFilters.ts'
import { Physics } from '#stage/physics/physics.ts'
import { PlayableManager } from '#stage/playables/playableManager.ts'
import { SceneTransition } from '#stage/sceneTransition.ts'

import { ActorDialogManager } from './actorDialogManager.ts'
import { DataWidgetContainer } from './monitors/dataWidgetContainer.ts'
import type { HostMakers } from './rumpleStage.ts'

/** For a stage that can do everything. The phone's pages must not load this file. */
export const allMakers = {
  effects: makeEffects,
  transition: (app) => new SceneTransition(app),
  physics: (app, data) => new Physics(app, data),
  draggable_container: ({ app, events, data }) => new DataWidgetContainer(app, events, data),
  playable_manager: ({ app, data, events, destroy_scene_children_container }) =>
    new PlayableManager(app, data, events, destroy_scene_children_container),
  actor_dialog_manager: ({ app, data }) => new ActorDialogManager(app, data),
} satisfies HostMakers
