import type { Example } from './examples.ts'
import { cast, face, openScene } from './pictures.ts'

export const stamps: Example = {
  title: 'A filled star, a dotted circle, a half transparent line, a word and three turned stamps.',
  async play(stage) {
    openScene(stage)
    const actor = await cast(stage, 'PEN', face('#c080e0'), [-140, 50])
    const brush = actor.get_brush()

    brush.set_fill_color('ffd040')
    brush.set_fill_start()
    for (let side = 0; side < 5; side++) {
      actor.set_rotation(actor.get_rotation() - (4 * Math.PI) / 5)
      actor.move_forward(-80)
    }
    brush.draw_fill_pattern()

    brush.set_color('e05080')
    brush.set_size(6)
    for (let dot = 0; dot < 12; dot++) {
      const angle = (dot * Math.PI) / 6
      actor.set_position(100 + 40 * Math.cos(angle), 50 + 40 * Math.sin(angle))
      brush.set_pen_down()
      brush.set_pen_up()
    }

    brush.set_alpha(0.5)
    brush.set_size(16)
    actor.set_position(-140, -20)
    brush.set_pen_down()
    actor.set_position(140, -20)
    brush.set_pen_up()
    brush.set_alpha(1)

    actor.set_position(100, 50)
    brush.draw_text_stamp('Hello', 18, 'center', 0)

    actor.set_scale(0.8)
    for (const [index, x] of [-110, -50, 10].entries()) {
      actor.set_position(x, -70)
      actor.set_rotation((index * Math.PI) / 4)
      brush.draw_image_stamp()
    }
    actor.set_position(110, -70)
    actor.set_rotation(0)
  },
}
