/*
 * Clones a face when it is selected and lets the clone fly to a place around the centre. The
 * family map finds the parent by id, limits the number of clones and gives each one its angle.
 */
import type { Example } from './examples.ts'
import { cast, face, listen, openScene } from './pictures.ts'

export const clones: Example = {
  title: 'Press a face: a smaller clone jumps out of it and faces the other way.',
  async play(stage) {
    openScene(stage)
    const first = await cast(stage, 'PARENT', face('#80c060'), [0, 0])
    first.set_draggable(false)
    const family = new Map([[first.id, first]])
    listen(stage, 'actor:selected', ({ target_id }: { target_id: string }) => {
      const parent = family.get(target_id)
      if (!parent || family.size > 40) return
      const clone = parent.clone()
      family.set(clone.id, clone)
      // Sizes fall from 1 to 0.8, 0.64 and so on, but not below 0.4.
      clone.set_scale(Math.max(parent.get_scale().x * 0.8, 0.4))
      clone.set_flipped('vertical')
      // The first clone makes the size 2, so its angle is 4.8 and it lands near (10, -70).
      const angle = family.size * 2.4
      void stage.stage_animation.compose_tween(clone.id, {
        variation_type: 'to',
        tween_vars: {
          position_x: Math.cos(angle) * 110,
          position_y: Math.sin(angle) * 70,
          duration: 0.4,
        },
      })
    })
  },
}
