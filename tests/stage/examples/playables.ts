import { allMakers } from '#stage/components/allMakers.ts'

import { valueOf } from '../valueOf.ts'
import type { Example } from './examples.ts'
import { cast, face, listen, openScene } from './pictures.ts'
import { recordVideo } from './recordVideo.ts'
import sheetUrl from './walker.json?url'

export const playables: Example = {
  title:
    'A video that plays again and again, behind the face: drag it, and it stays inside. Click the face to see the walker walk.',
  renderers: ['canvas', 'webgl'],
  makers: allMakers,
  events: ['video:selected', 'video:drag_end', 'actor:click'],
  async play(stage) {
    openScene(stage)
    await cast(stage, 'FACE', face('#f07060'), [90, 50])
    await stage.textures.load_texture('VIDEO', await recordVideo(1500))
    stage.components.init({ playable_manager: { parent_scene_id: 'SCENE' } })
    const manager = stage.components.get_playable_manager()!
    const video = valueOf(manager.add_video('VIDEO', 'VIDEO', 1))
    video.set_position(-60, 40)
    video.play({ on_complete: () => video.play() })

    const frames = await stage.textures.load_sprite_sheet(sheetUrl)
    if (!Array.isArray(frames)) throw new Error(frames.error.message)
    const steps = [...frames, ...frames, ...frames]
    const walker = valueOf(manager.add_animated_actor('WALKER', steps, 1))
    walker.set_position(60, -50)
    listen(stage, 'actor:click', () => walker.play())

    const missing = { width: 150, height: 60, error_message: 'No such video' }
    const frame = valueOf(manager.add_video('BROKEN', 'BROKEN', undefined, missing))
    frame.set_scale(1)
    frame.set_position(-90, -70)
  },
}
