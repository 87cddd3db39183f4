import { replaceStageEditorDrags } from '#player/widgets/canvas/stageEditorDrags.ts'
import { allMakers } from '#stage/components/allMakers.ts'

import { valueOf } from '../valueOf.ts'
import type { Example } from './examples.ts'
import { handlePictures } from './handlePictures.ts'
import { cast, face, listen, openScene } from './pictures.ts'
import { recordVideo } from './recordVideo.ts'

export const transformBox: Example = {
  title:
    'Press a face or the video: it can be moved, scaled and, if a face, turned. The dots of a face free its rotation centre for one drag.',
  size: [340, 260],
  renderers: ['canvas', 'webgl'],
  makers: allMakers,
  events: [
    'editor_menu_btn:selected',
    'editor_scale_btn:drag_end',
    'editor_rotate_btn:drag_end',
    'editor_rotation_center:drag_end',
    'editor:rightclick',
    'video_scale_btn:drag_end',
    'actor:mouseover',
    'actor:mouseout',
  ],
  async play(stage) {
    openScene(stage)
    const small = await cast(stage, 'SMALL', face('#60b0f0'), [-20, 50])
    const large = await cast(stage, 'LARGE', face('#f07060'), [-90, 50])
    large.set_scale(1.5)
    await stage.textures.load_texture('CLIP', await recordVideo(500))
    stage.components.init({
      editor: handlePictures(),
      playable_manager: { parent_scene_id: 'SCENE' },
    })
    const video = valueOf(stage.components.get_playable_manager()!.add_video('VIDEO', 'CLIP', 0.8))
    video.set_position(70, -60)

    const editor = stage.components.get_editor()!
    for (const actor of [small, large]) {
      actor.add_listener('drag_start', () => editor.set_target_actor(actor.id))
    }
    video.add_listener('drag_start', () => editor.set_target_video(video))
    listen(stage, 'editor_menu_btn:selected', () => editor.toggle_pivot_mode(true))
    listen(stage, 'editor_rotation_center:drag_end', () => editor.toggle_pivot_mode(false))
    editor.set_target_actor('LARGE')
  },
}

export const proportions: Example = {
  ...transformBox,
  title: 'The same box. Now a scaled face keeps its proportions, and turns about its own position.',
  async play(stage) {
    replaceStageEditorDrags()
    await transformBox.play(stage)
    const large = stage.data.get_internal_actor('LARGE')!
    large.set_scale(2, 1)
    large.set_pivot_by_stage_point(-90, 80)
  },
}
