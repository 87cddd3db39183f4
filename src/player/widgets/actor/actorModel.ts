import type { Position } from '#work/records.ts'

export interface ActorStyle {
  id: string
  /** Id of a picture. */
  source: string
}

export interface ActorAction {
  id: string
  name: string
  styleList: ActorStyle[]
  /** Written by the editor; programs name the interval themselves. */
  interval?: number
}

export interface ActorAttributes {
  actionList?: ActorAction[]
  selectedStyleId?: string
  /** In radians, counter-clockwise from the right. */
  rotation?: number
  /** As the editor wrote it; `scaleAndLock` counts when it is there. */
  scale?: number
  scaleAndLock?: Partial<Position> & { ratio?: boolean }
  flipped?: { horizontal?: boolean; vertical?: boolean }
  /** From the position, about which the actor turns, to the middle of its picture. */
  pivotToCenter?: Partial<Position>
}

/** In milliseconds for each style of an action that plays. */
export const ACTOR_MIN_FRAME_INTERVAL = 10
export const ACTOR_MAX_FRAME_INTERVAL = 9999

/** An actor that was never scaled has its natural size. */
export const scaleOf = ({ scaleAndLock, scale }: ActorAttributes): Position =>
  scaleAndLock ? { x: 0, y: 0, ...scaleAndLock } : { x: scale || 1, y: scale || 1 }
