// What the records of a canvas and of all that stands on it tell about the stage.
import type { Position } from '#work/records.ts'

export interface StageAttributes {
  /** Stage units for each pixel of the page. */
  coordinateRatio?: number
}

export const ratioOf = ({ coordinateRatio }: StageAttributes): number => coordinateRatio || 2

export interface PoseAttributes {
  /** In radians, counter-clockwise from the right. */
  rotation?: number
  /** As the editor wrote it; `scaleAndLock` counts when it is there. */
  scale?: number
  scaleAndLock?: Partial<Position> & { ratio?: boolean }
}

/** What was never scaled has its natural size. */
export const scaleOf = ({ scaleAndLock, scale }: PoseAttributes): Position =>
  scaleAndLock ? { x: 0, y: 0, ...scaleAndLock } : { x: scale || 1, y: scale || 1 }
