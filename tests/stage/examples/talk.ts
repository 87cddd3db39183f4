import { allMakers } from '#stage/components/allMakers.ts'

import type { Example } from './examples.ts'
import { iconSheet } from './iconSheet.ts'
import { cast, face, openScene } from './pictures.ts'

export const talk: Example = {
  title:
    'Two faces talk, letter by letter. Tap to read on; after the last word choose where to go, and they begin again.',
  size: [400, 480],
  renderers: ['webgl', 'canvas'],
  makers: allMakers,
  async play(stage) {
    stage.set_background_color(0x90c0a0)
    openScene(stage)
    await cast(stage, 'RED', face('#f07060'), [-70, 120])
    await cast(stage, 'BLUE', face('#6090f0'), [70, 120])
    const { components } = stage
    components.init({
      stage_dialog: { url: iconSheet(), next_icon: 'next.png' },
      selection_dialog: true,
    })
    const dialog = components.get_stage_dialog()!
    const selection = components.get_selection_dialog()!
    const ask = () => {
      dialog.hide()
      selection.show(['森林', 'The sea', 'The moon'], 'Where do they go?', begin)
    }
    const begin = () => {
      selection.hide()
      dialog.show_stage_dialog(
        'RED',
        'Red',
        'Good morning, Blue!\nDid you sleep well?',
        false,
        () =>
          dialog.show_stage_dialog('BLUE', 'Blue', '早上好！你呢？', false, () => {
            dialog.show_stage_dialog('SCENE', 'The wind', 'Come along, both of you.', false, ask)
          }),
      )
    }
    begin()
  },
}
