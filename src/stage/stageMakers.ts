import type { StageApp } from './stageApp.ts'
import type { StageData } from './stageData.ts'

/** What a host brings for a stage that can do more: nothing else gets loaded. */
export interface StageMakers {
  /** The worlds of the scenes. */
  physics?: (app: StageApp, data: StageData) => unknown
}
