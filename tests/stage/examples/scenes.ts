import { AdaptionMode } from '#stage/stageTypes.ts'

import type { Example } from './examples.ts'
import { disc, listen, paint } from './pictures.ts'

const MODES = Object.values(AdaptionMode)

export const scenes: Example = {
  title: 'Click for the next scene: one picture fits in, fills the view, is stretched.',
  async play(stage) {
    const picture = paint(200, 200, (context) => {
      context.fillStyle = '#a0d8f0'
      context.fillRect(0, 0, 200, 200)
      disc(context, 150, 50, 30, '#ffe060')
      disc(context, 100, 260, 120, '#70b850')
    })
    await stage.textures.load_texture('LANDSCAPE', picture)
    for (const adaption of MODES) {
      const result = stage.scenes.load_scene(adaption)
      if (result.is_error(result.value)) continue
      result.value.get_background().set_texture('LANDSCAPE', { adaption })
    }
    stage.scenes.set_current_scene(MODES[0]!)
    listen(stage, 'scene:click', ({ target_id }: { target_id: string }) => {
      const index = MODES.findIndex((mode) => mode === target_id)
      if (index >= 0) stage.scenes.set_current_scene(MODES[(index + 1) % MODES.length]!)
    })
  },
}
