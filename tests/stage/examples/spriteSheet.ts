import { valueOf } from '../valueOf.ts'
import type { Example } from './examples.ts'
import { openScene } from './pictures.ts'
import sheetUrl from './walker.json?url'

export const spriteSheet: Example = {
  title: 'A walker from a sprite sheet. Two of its four frames lie on their side in the sheet.',
  async play(stage) {
    openScene(stage)
    const frames = await stage.textures.load_sprite_sheet(sheetUrl)
    if (!Array.isArray(frames)) throw new Error(frames.error.message)
    const walker = valueOf(
      stage.actors.load_actor({ actor_id: 'WALKER', parent_scene_id: 'SCENE' }),
    )
    for (const id of frames) {
      walker.add_style({ style_id: id, texture_id: id, pivot: { x: 0, y: 0 } })
    }
    let time = 0
    stage.add_rendering_update_listener((deltaTime) => {
      time += deltaTime
      walker.set_current_style(frames[Math.floor(time / 8) % frames.length]!)
    })
  },
}
