/*
 * Gathers the functions that construct every optional part of a stage under the names by which a
 * host asks for them. Since the classes are imported statically, loading this module loads them
 * all, though nothing is constructed until an entry is called. The check against the host's type
 * at the end catches wrong names and signatures while keeping the exact type of each entry.
 */
import { makeEffects } from '#stage/effects/effectFilters.ts'
import { Physics } from '#stage/physics/physics.ts'
import { PlayableManager } from '#stage/playables/playableManager.ts'
import { SceneTransition } from '#stage/sceneTransition.ts'
import { startRenderer } from '#stage/startRenderer.ts'

import { ActorDialogManager } from './actorDialogManager.ts'
import { BorderBox } from './borderBox.ts'
import { CooperationBoxContainer } from './cooperationBoxes.ts'
import { SelectionDialog } from './dialogs/selectionDialog.ts'
import { StageDialog } from './dialogs/stageDialog.ts'
import { TranslateDialog } from './dialogs/translateDialog.ts'
import { VoiceDialog } from './dialogs/voiceDialog.ts'
import { StageEditor } from './editor/stageEditor.ts'
import { LoadingBanner } from './loadingBanner.ts'
import { DataWidgetContainer } from './monitors/dataWidgetContainer.ts'
import type { HostMakers } from './rumpleStage.ts'
import { StageCamera } from './stageCamera.ts'
import { StageGrid } from './stageGrid.ts'

/** For a stage that can do everything. The phone's pages must not load this file. */
export const allMakers = {
  renderer: startRenderer,
  effects: makeEffects,
  // Each call constructs a new object; keeping a single one is left to the caller.
  transition: (app) => new SceneTransition(app),
  physics: (app, data) => new Physics(app, data),
  draggable_container: ({ app, events, data }) => new DataWidgetContainer(app, events, data),
  // The constructors take their arguments in different orders, here with the options first, and
  // these arrows bring them to one common signature.
  editor: ({ app, data, events, loader }, options) =>
    new StageEditor(options, app, data, events, loader),
  // The last argument is handed on without its object. That works because Components defines it as
  // an arrow function, which keeps its `this`; as an ordinary method it would lose it.
  playable_manager: ({ app, data, events, destroy_scene_children_container }) =>
    new PlayableManager(app, data, events, destroy_scene_children_container),
  actor_dialog_manager: ({ app, data }) => new ActorDialogManager(app, data),
  grid: ({ app }) => new StageGrid(app),
  stage_dialog: ({ app, data, loader }, options) => new StageDialog(app, data, loader, options),
  selection_dialog: ({ app }) => new SelectionDialog(app),
  translate_dialog: ({ app, loader, events }, options) =>
    new TranslateDialog(app, loader, events, options),
  voice_dialog: ({ app, loader, events }, options) => new VoiceDialog(options, app, loader, events),
  camera: ({ app, destroy_scene_children_container }) =>
    new StageCamera(app, destroy_scene_children_container),
  vosk_loader: ({ app, loader }, { url }) => new LoadingBanner(app, loader, url),
  border_box: ({ app, data }) => new BorderBox(app, data),
  cooperation_box_container: ({ app, data }, theme) =>
    new CooperationBoxContainer(theme, app, data),
} satisfies HostMakers
