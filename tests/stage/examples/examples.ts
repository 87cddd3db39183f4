import type { Stage } from '#stage/stage.ts'

import { bounces } from './bounces.ts'
import { clones } from './clones.ts'
import { colours } from './colours.ts'
import { drags } from './drags.ts'
import { scenes } from './scenes.ts'
import { spriteSheet } from './spriteSheet.ts'
import { stamps } from './stamps.ts'

export interface Example {
  /** What to do, and what should be seen. */
  title: string
  /** Gets a stage of 320 by 220 units without scenes. */
  play: (stage: Stage) => void | Promise<void>
}

export const examples = {
  drags,
  clones,
  stamps,
  colours,
  bounces,
  scenes,
  spriteSheet,
} satisfies Record<string, Example>
