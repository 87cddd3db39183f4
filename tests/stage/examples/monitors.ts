/*
 * Shows variable monitors in each theme, two lists and a running timer in one draggable container.
 * The face texture is loaded before the monitors that name it, and the container exists only after
 * the components are initialised. Both lists read their values through functions, so a change to
 * the arrays shows after update_values.
 */
import { allMakers } from '#stage/components/allMakers.ts'
import { VariableTheme } from '#stage/stageTypes.ts'

import type { Example } from './examples.ts'
import { face, listen, openScene } from './pictures.ts'

const FRUITS = ['apple', 'banana', 'cherry', 'date, dried and without its stone', 'elderberry']

export const monitors: Example = {
  title:
    'Drag the monitors, and pull their black corners. The long list scrolls by its rows and its bar; a tap on its face adds a value. The empty list gets one each time.',
  size: [640, 480],
  renderers: ['canvas', 'webgl'],
  makers: allMakers,
  events: [
    'variable:drag_end',
    'variable_scale_btn:drag_end',
    'list:drag_end',
    'list_scale_btn:drag_end',
    'list_export_icon:selected',
    'timer:drag_end',
    'timer_scale_btn:drag_end',
  ],
  async play(stage) {
    openScene(stage)
    await stage.textures.load_texture('MONITOR_FACE', face('#f07060'))
    stage.components.init({ draggable_container: true })
    const container = stage.components.get_draggable_container()!
    const themes = Object.entries(VariableTheme)
    // One monitor is loaded for each theme, with rows 70 units apart: y is 60, then -10, then -80.
    // Only the first has a prefix.
    themes.forEach(([name, theme], row) =>
      container.load_variable(name, {
        theme_opt: { theme, icon_texture_id: 'MONITOR_FACE' },
        value: 42,
        variable_name: 'score',
        prefix: row === 0 ? 'Ann’s ' : '',
        position: { x: -300, y: 60 - row * 70 },
      }),
    )

    // The five names repeat, so index 5 is an apple again.
    const fruits = Array.from({ length: 20 }, (_, index) => FRUITS[index % FRUITS.length]!)
    const long = container.load_list('LONG', {
      get_values: () => fruits,
      title: 'fruits',
      prefix: 'Ann’s ',
      title_icon_texture_id: 'MONITOR_FACE',
      export_icon_texture_id: 'MONITOR_FACE',
      position: { x: -90, y: 220 },
      offset: { x: 20, y: 90 },
    })
    const taps: string[] = []
    const short = container.load_list('SHORT', {
      get_values: () => taps,
      title: 'a title that is far too long',
      position: { x: 120, y: 220 },
      bg_color: 0x60b0f0,
    })
    listen(stage, 'list_export_icon:selected', () => {
      // The arrays are changed in place because get_values returns these same objects. Both lists
      // grow on each tap, whichever one carries the icon.
      fruits.push('fig')
      taps.push('tap')
      long.update_values()
      short.update_values()
    })

    const timer = container.get_timer()
    timer.set_position(-300, 200)
    timer.set_visible(true)
    let seconds = 0
    stage.add_rendering_update_listener((deltaTime) => {
      // deltaTime counts sixtieths of a second, so 60 frames of 1 add up to one second.
      seconds += deltaTime / 60
      timer.set_time(seconds.toFixed(2))
    })
  },
}
