import type { ResizeMode } from '#work/widgetTypes.ts'

import type { StageAttributes } from '../stages/stageModel.ts'

export interface CanvasAttributes extends StageAttributes {
  backgroundColor?: string
  /** Id of a picture, or an address. */
  backgroundImage?: string
  resizeMode?: ResizeMode
}
