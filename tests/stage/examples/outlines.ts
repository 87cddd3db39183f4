/*
 * Draws a border box around the actor clicked last and cooperation boxes around a small face and a
 * video. The recorded video is loaded as a texture before the playable manager adds it under that
 * name. One click listener moves the border box and switches the theme of the others, while the
 * large face keeps turning.
 */
import { allMakers } from '#stage/components/allMakers.ts'

import { valueOf } from '../valueOf.ts'
import type { Example } from './examples.ts'
import { cast, face, listen, openScene, paint } from './pictures.ts'
import { recordVideo } from './recordVideo.ts'

/**
 * Returned as a data address, since the theme takes its icon as a URL.
 */
const tab = (colour: string) =>
  paint(43, 5, (context) => {
    context.fillStyle = colour
    context.fillRect(0, 0, 43, 5)
  }).toDataURL()

export const THEMES = ['#8050e0', '#e07020'].map((color) => ({ color, icon_url: tab(color) }))

export const outlines: Example = {
  title:
    'A white box around the face that was clicked last, violet ones around the small face and the video. Drag all of them; each click changes the colour.',
  renderers: ['webgl', 'canvas'],
  makers: allMakers,
  async play(stage) {
    stage.set_background_color(0x90c0a0)
    openScene(stage)
    const large = await cast(stage, 'LARGE', face('#f07060'), [-90, 40])
    const small = await cast(stage, 'SMALL', face('#f0c040'), [80, 50])
    small.set_scale(0.5)
    await stage.textures.load_texture('OUTLINED', await recordVideo(500))
    stage.components.init({
      playable_manager: { parent_scene_id: 'SCENE' },
      border_box: true,
      cooperation_box_container: THEMES[0],
    })
    const { components } = stage
    const video = valueOf(components.get_playable_manager()!.add_video('VIDEO', 'OUTLINED', 0.7))
    video.set_position(0, -50)
    const boxes = components.get_cooperation_container()!
    boxes.load_actor_box('SMALL')
    boxes.load_video_box(video)
    components.get_border_box()!.set_target_actor('LARGE')
    let clicks = 0
    listen(stage, 'actor:click', ({ target_id }: { target_id: string }) => {
      components.get_border_box()?.set_target_actor(target_id)
      // The boxes start with theme 0, and the counter rises before it is used, so the first click
      // picks theme 1 and the second goes back to 0.
      boxes.set_theme(THEMES[(clicks += 1) % 2]!)
    })
    stage.add_rendering_update_listener(() => {
      // The turning pauses during a drag and goes on from the rotation that the face has then.
      if (!large.is_dragging()) large.set_rotation(large.get_rotation() + 1)
    })
  },
}
