import type { HostMakers, RumpleStage } from '#stage/components/rumpleStage.ts'

import { ball } from './ball.ts'
import { bounces } from './bounces.ts'
import { boxes } from './boxes.ts'
import { camera } from './camera.ts'
import { clones } from './clones.ts'
import { colours } from './colours.ts'
import { drags } from './drags.ts'
import { effects } from './effects.ts'
import { bodyShapes, jelly } from './jelly.ts'
import { monitors } from './monitors.ts'
import { outlines } from './outlines.ts'
import { playables } from './playables.ts'
import { scenes } from './scenes.ts'
import { sounds } from './sounds.ts'
import { spriteSheet } from './spriteSheet.ts'
import { stamps } from './stamps.ts'
import { talk } from './talk.ts'
import { proportions, transformBox } from './transformBox.ts'
import { transitions } from './transitions.ts'
import { translation } from './translation.ts'
import { voice } from './voice.ts'

export interface Example {
  /** What to do, and what should be seen. */
  title: string
  /** Gets a stage without scenes. */
  play: (stage: RumpleStage) => void | Promise<void>
  /** 320 by 220 units, if it doesn't matter. */
  size?: [width: number, height: number]
  /** The renderers that can draw the example, the better one first. The 2-D canvas, if it doesn't matter. */
  renderers?: ('canvas' | 'webgl')[]
  /** What the stage can do beyond showing scenes and actors. */
  makers?: HostMakers
  /** The events of the bus that are listed beside it. */
  events?: string[]
}

export const examples: Record<string, Example> = {
  drags,
  clones,
  stamps,
  colours,
  bounces,
  scenes,
  spriteSheet,
  effects,
  transitions,
  playables,
  boxes,
  ball,
  jelly,
  bodyShapes,
  sounds,
  monitors,
  outlines,
  camera,
  transformBox,
  proportions,
  talk,
  translation,
  voice,
}
