import { allMakers } from '#stage/components/allMakers.ts'

import type { Example } from './examples.ts'
import { iconSheet } from './iconSheet.ts'
import { cast, face, listen, openScene } from './pictures.ts'

const SHORT = { src: '早上好！', dst: 'Good morning!' }
const LONG = {
  src: '很久很久以前……',
  dst: 'Once upon a time there was a very small face. '.repeat(9),
}

export const translation: Example = {
  title:
    'A short translation; click the red face for a long one, which scrolls. The icon beside the title turns blue and back.',
  size: [400, 480],
  renderers: ['webgl', 'canvas'],
  makers: allMakers,
  events: ['translate_dialog_btn:click'],
  async play(stage) {
    stage.set_background_color(0x90c0a0)
    openScene(stage)
    await cast(stage, 'SHORT', face('#6090f0'), [-70, 200])
    await cast(stage, 'LONG', face('#f07060'), [70, 200])
    stage.components.init({
      translate_dialog: {
        url: iconSheet(),
        texture_name: {
          close_icon: 'close.png',
          playing_icon: 'playing.png',
          play_idle_icon: 'idle.png',
        },
      },
    })
    const dialog = stage.components.get_translate_dialog()!
    dialog.show(SHORT, '中文', 'English')
    listen(stage, 'actor:click', ({ target_id }: { target_id: string }) =>
      dialog.show(target_id === 'LONG' ? LONG : SHORT, '中文', 'English'),
    )
  },
}
