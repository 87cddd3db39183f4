/*
 * Puts an elastic cube and a rigid ball into one walled world. Two examples share the setup and
 * differ in the debug flag, which goes through openWorld to the physics.
 */
import { allMakers } from '#stage/components/allMakers.ts'
import type { Stage } from '#stage/stage.ts'

import { openWorld } from './boxes.ts'
import type { Example } from './examples.ts'
import { cast, face, paint } from './pictures.ts'

async function play(stage: Stage, debug = false): Promise<void> {
  const world = await openWorld(stage, debug)
  const cube = paint(110, 110, (context) => {
    context.fillStyle = '#80c060'
    context.fillRect(0, 0, 110, 110)
    // The face leaves a margin of 10 units on each side of the cube.
    context.drawImage(face('#a8e080'), 10, 10, 90, 90)
  })
  await cast(stage, 'JELLY', cube, [0, 0])
  await cast(stage, 'BALL', face('#f0a020'), [-110, 60])
  world.create_body({ actor_id: 'JELLY', collidable: true, forceable: true, elastic: true })
  const body = world.create_body({ actor_id: 'BALL', collidable: true, forceable: true })!
  body.set_fixed_rotation(false)
}

export const jelly: Example = {
  title: 'Drag the jelly, throw it, pull it long. The ball bounces off it.',
  renderers: ['webgl', 'canvas'],
  makers: allMakers,
  play: (stage) => play(stage),
}

/**
 * The spread comes first, so that the title and play below replace those of jelly, while its
 * renderers and makers are kept.
 */
export const bodyShapes: Example = {
  ...jelly,
  title: 'The same, with the shapes that physics sees drawn above it.',
  play: (stage) => play(stage, true),
}
