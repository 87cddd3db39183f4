import type { Position } from '#work/records.ts'

import type { PoseAttributes } from '../stages/stageModel.ts'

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

export interface ActorAttributes extends PoseAttributes {
  actionList?: ActorAction[]
  selectedStyleId?: string
  flipped?: { horizontal?: boolean; vertical?: boolean }
  /** From the position, about which the actor turns, to the middle of its picture. */
  pivotToCenter?: Partial<Position>
}

/** In milliseconds for each style of an action that plays. */
export const ACTOR_MIN_FRAME_INTERVAL = 10
export const ACTOR_MAX_FRAME_INTERVAL = 9999
