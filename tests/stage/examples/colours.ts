/*
 * Enlarges a face while it touches the green one of three coloured fields. The check runs in every
 * frame, so the size follows the drag both ways.
 */
import type { Example } from './examples.ts'
import { cast, face, openScene, paint } from './pictures.ts'

const FIELDS = ['#ff0000', '#00ff00', '#0000ff']

export const colours: Example = {
  title: 'Drag the face over the fields: it grows while it touches green.',
  async play(stage) {
    openScene(stage)
    const fields = paint(300, 80, (context) =>
      FIELDS.forEach((colour, index) => {
        // Centred on the stage, the picture puts green between x = -50 and 50.
        context.fillStyle = colour
        context.fillRect(index * 100, 0, 100, 80)
      }),
    )
    const ground = await cast(stage, 'GROUND', fields, [0, -50])
    ground.set_draggable(false)
    const actor = await cast(stage, 'FACE', face('#f0c040'), [0, 60])
    stage.add_rendering_update_listener(() => {
      actor.set_scale(actor.bumped_color('#00ff00') ? 1.4 : 1)
    })
  },
}
