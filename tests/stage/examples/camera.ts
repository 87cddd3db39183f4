/*
 * Shows the camera picture together with a face, a grid and a banner that announces the start. The
 * components are initialised before they are fetched, and a click on an actor runs the same toggle
 * that starts the camera at first.
 */
import { allMakers } from '#stage/components/allMakers.ts'

import type { Example } from './examples.ts'
import { iconSheet } from './iconSheet.ts'
import { cast, face, listen, openScene } from './pictures.ts'

export const camera: Example = {
  title:
    'You, mirrored, behind the face and under the grid. Click the face to turn the camera off and on.',
  size: [360, 480],
  renderers: ['webgl', 'canvas'],
  makers: allMakers,
  async play(stage) {
    openScene(stage)
    await cast(stage, 'FACE', face('#f07060'), [60, 40])
    const { components } = stage
    components.init({
      grid: true,
      camera: { parent_scene_id: 'SCENE' },
      vosk_loader: { url: iconSheet() },
    })
    components.get_grid()!.set_visible(true)
    const picture = components.get_camera()!
    const banner = components.get_vosk_loader()!
    let isOn = false
    const toggle = async () => {
      // Flipped before anything is awaited, so a second click during a slow start already takes
      // the branch that turns the camera off.
      isOn = !isOn
      if (!isOn) return picture.turn_off()
      banner.show('The camera starts ...')
      await picture.turn_on({ video: true })
      // The stage may be gone by then.
      setTimeout(() => components.get_vosk_loader()?.hide(), 1000)
    }
    listen(stage, 'actor:click', () => void toggle())
    void toggle()
  },
}
