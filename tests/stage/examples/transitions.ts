import { allMakers } from '#stage/components/allMakers.ts'
import { TransitionType } from '#stage/stageTypes.ts'

import type { Example } from './examples.ts'
import { face, listen, paint } from './pictures.ts'

const COLOURS = { ONE: '#a0d8f0', TWO: '#f0c8a0' }
const TYPES = Object.values(TransitionType)

export const transitions: Example = {
  title: 'Click for the other scene. It comes in another way each time; only WebGL twists it.',
  renderers: ['webgl', 'canvas'],
  makers: allMakers,
  events: ['scene:click', 'scene:current_scene_changed'],
  async play(stage) {
    for (const [id, colour] of Object.entries(COLOURS)) {
      const picture = paint(320, 220, (context) => {
        context.fillStyle = colour
        context.fillRect(0, 0, 320, 220)
        context.drawImage(face(id === 'ONE' ? '#f07060' : '#60b0f0'), 90, 40, 140, 140)
      })
      await stage.textures.load_texture(id, picture)
      stage.scenes.load_scene(id, id)
    }
    stage.scenes.set_current_scene('ONE')
    let clicks = 0
    listen(stage, 'scene:click', () => {
      stage.scenes.set_transition_type(TYPES[(clicks += 1) % TYPES.length]!)
      stage.scenes.set_current_scene(stage.scenes.get_current_scene() === 'ONE' ? 'TWO' : 'ONE')
    })
  },
}
