import type { ResizeMode } from '#work/widgetTypes.ts'

export interface CanvasAttributes {
  /** Stage units for each pixel of the page. */
  coordinateRatio?: number
  backgroundColor?: string
  /** Id of a picture, or an address. */
  backgroundImage?: string
  resizeMode?: ResizeMode
}

export const DEFAULT_COORDINATE_RATIO = 2
