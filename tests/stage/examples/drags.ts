/*
 * Shows four drag behaviours side by side: a ring, an ordinary face, a protected one that stays
 * inside the stage and one that cannot be dragged.
 */
import type { Example } from './examples.ts'
import { cast, face, openScene, ring } from './pictures.ts'

export const drags: Example = {
  title: 'Drag the faces: red stays inside, grey stays put. The ring can only be held at its rim.',
  async play(stage) {
    openScene(stage)
    await cast(stage, 'RING', ring('#f0a020'), [-60, 40])
    await cast(stage, 'BLUE', face('#60b0f0'), [60, 40])
    const red = await cast(stage, 'RED', face('#f07060'), [-60, -50])
    red.set_drag_protection(true)
    const grey = await cast(stage, 'GREY', face('#b8b8b8'), [60, -50])
    grey.set_draggable(false)
  },
}
