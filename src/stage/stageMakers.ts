import type { Application, ApplicationOptions } from 'pixi.js'

import type { Actor } from './actor/actor.ts'
import type { EffectFilters } from './effects/effectFilters.ts'
import type { Physics } from './physics/physics.ts'
import type { SceneTransition } from './sceneTransition.ts'
import type { StageApp } from './stageApp.ts'
import type { StageData } from './stageData.ts'
import { StageResult } from './stageResult.ts'
import type { StageScene } from './stageScene.ts'

/** What a host brings for a stage that can do more: nothing else gets loaded. */
export interface StageMakers {
  /** Starts the renderer before it returns. Without this function, a stage first loads the renderer's code. */
  renderer?: (app: Application, options: Partial<ApplicationOptions>) => void
  /** Gives the same filters each time; nothing for a stage that can't draw them. */
  effects?: (target: Actor | StageScene) => EffectFilters | undefined
  transition?: (app: StageApp) => SceneTransition
  /** The worlds of the scenes. */
  physics?: (app: StageApp, data: StageData) => Physics
}

export function effectsOf(target: Actor | StageScene): StageResult<EffectFilters> {
  const effects = target.app.makers.effects?.(target)
  return effects
    ? StageResult.success(effects)
    : StageResult.error('Effect not available. It needs support of WebGL.')
}
