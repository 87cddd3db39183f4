/*
 * Sets a tilted plank and a ball in a walled world from openWorld. Both actors are cast before
 * their bodies are created, because a body refers to its actor by id.
 */
import { allMakers } from '#stage/components/allMakers.ts'

import { openWorld } from './boxes.ts'
import type { Example } from './examples.ts'
import { cast, face, paint } from './pictures.ts'

const plank = () =>
  paint(200, 10, (context) => {
    context.fillStyle = '#b8906a'
    context.fillRect(0, 0, 200, 10)
  })

export const ball: Example = {
  title: 'The ball rolls down the plank. Drag it up again.',
  renderers: ['canvas', 'webgl'],
  makers: allMakers,
  async play(stage) {
    const world = await openWorld(stage)
    const slope = await cast(stage, 'PLANK', plank(), [-40, -20])
    slope.set_rotation(-0.3)
    await cast(stage, 'BALL', face('#f0a020'), [-110, 60])
    // Unlike the ball, the plank's body is not made forceable.
    world.create_body({ actor_id: 'PLANK', collidable: true })
    const body = world.create_body({ actor_id: 'BALL', collidable: true, forceable: true })!
    body.set_fixed_rotation(false)
  },
}
