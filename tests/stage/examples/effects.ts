/*
 * Gives each of eight faces its own filter setting, so that the effects can be compared side by
 * side. The table pairs an actor name with a function, and play casts the actor before handing its
 * effects to that function. The last entry applies the first six settings together, without the
 * characters.
 */
import { allMakers } from '#stage/components/allMakers.ts'
import type { EffectFilters } from '#stage/effects/effectFilters.ts'

import { valueOf } from '../valueOf.ts'
import type { Example } from './examples.ts'
import { cast, face, openScene, paint } from './pictures.ts'

/** What each face shows. */
const EFFECTS: [name: string, set: (effects: EffectFilters) => void][] = [
  ['HUE', (effects) => effects.set_hue(120)],
  ['BRIGHTNESS', (effects) => effects.set_brightness(140)],
  ['PIXELATE', (effects) => effects.set_pixelate(6)],
  ['DISPLACEMENT', (effects) => void effects.set_displacement(2, 'WAVES')],
  ['TWIST', (effects) => effects.set_twist(30)],
  ['SATURATION', (effects) => effects.set_saturate(-100)],
  ['ASCII', (effects) => effects.set_ascii(8)],
  ['ALL', (effects) => EFFECTS.slice(0, 6).forEach(([, set]) => set(effects))],
]

/** Red shifts to the sides, green up and down; grey shifts nothing. */
const waves = () =>
  paint(256, 256, (context) => {
    for (let x = 0; x < 256; x++) {
      // One wave spans 16 columns, so 16 fit into the picture. Green peaks at 255 for x = 4 and
      // drops to 1 for x = 12, while red and blue stay at 128.
      const level = Math.round(128 + 127 * Math.sin((x * Math.PI) / 8))
      context.fillStyle = `rgb(128, ${level}, 128)`
      context.fillRect(x, 0, 1, 256)
    }
  })

export const effects: Example = {
  title:
    'Drag the faces: hue, brightness, pixels, moving waves; twist, grey, characters, and nearly all at once.',
  renderers: ['webgl'],
  makers: allMakers,
  async play(stage) {
    openScene(stage)
    // The displacement setting refers to this texture by name, so it is loaded before the loop.
    await stage.textures.load_texture('WAVES', waves())
    for (const [index, [name, set]] of EFFECTS.entries()) {
      // Four faces fill each row: index 5 lands at x = 78 - 117 = -39 and y = -45.
      const place: [number, number] = [(index % 4) * 78 - 117, index < 4 ? 45 : -45]
      const actor = await cast(stage, name, face('#f0a020'), place)
      set(valueOf(actor.get_effects()))
    }
  },
}
