/*
 * Moves three faces forward in every frame and turns them back at the edges. They differ in
 * rotation type, so the same motion shows in three ways.
 */
import { RotationType } from '#stage/stageTypes.ts'

import type { Example } from './examples.ts'
import { cast, face, openScene } from './pictures.ts'

export const bounces: Example = {
  title: 'Three faces bounce: one turns, one only looks left and right, one never turns.',
  async play(stage) {
    openScene(stage)
    const actors = await Promise.all([
      cast(stage, 'TURNS', face('#60b0f0'), [-80, 0]),
      cast(stage, 'LOOKS', face('#f07060'), [0, 0]),
      cast(stage, 'NEVER', face('#80c060'), [80, 0]),
    ])
    actors[1].set_rotation_type(RotationType.LEFT_RIGHT)
    actors[2].set_rotation_type(RotationType.NONE)
    actors.forEach((actor, index) => actor.set_rotation(0.7 + index))
    stage.add_rendering_update_listener((deltaTime) => {
      for (const actor of actors) {
        // Scaling by deltaTime keeps the speed independent of the frame rate: a deltaTime of 2
        // moves a face 6 units.
        actor.move_forward(3 * deltaTime)
        actor.bounce_if_collision_with_edge()
      }
    })
  },
}
