import type { Actor } from '#stage/actor/actor.ts'

import { openEmptyStage } from '../openStage.ts'
import { mouseOn } from '../pointer.ts'
import type { Example } from './examples.ts'

/** Runs an example as its page does, for a test with a real mouse. */
export async function playExample(example: Example, renderer = example.renderers?.[0]) {
  const { size = [320, 220], makers, play } = example
  const [width, height] = size
  const webgl = renderer === 'webgl'
  const stage = await openEmptyStage({ id: 'EXAMPLE', width, height, resolution: 2, webgl, makers })
  stage.set_background_color(0xffffff)
  await play(stage)
  // Presses find what was drawn last.
  stage.render()
  stage.start_rendering()
  const find = (id: string): Actor => {
    const actor = stage.data.get_internal_actor(id)
    if (!actor) throw new Error(`no actor ${id}`)
    return actor
  }
  const mouse = mouseOn(stage)
  const drag = async (...way: [x: number, y: number][]) => {
    await mouse.press(...way[0]!)
    for (const point of way.slice(1)) {
      await mouse.drag(...point)
      await new Promise(requestAnimationFrame)
    }
    await mouse.release(...way[way.length - 1]!)
  }
  return { stage, find, mouse, drag }
}
