/*
 * Builds a stack of five boxes that can be dragged and thrown, and supplies openWorld, which other
 * physics examples use as well. The scene is opened first, then physics is initialised, and only
 * then is the world with its edges created. Each box is cast as an actor before it gets a body
 * under the same id.
 */
import { allMakers } from '#stage/components/allMakers.ts'
import type { SceneWorld } from '#stage/physics/sceneWorld.ts'
import type { Stage } from '#stage/stage.ts'
import { StageEdge } from '#stage/stageTypes.ts'

import type { Example } from './examples.ts'
import { cast, openScene, paint } from './pictures.ts'

const SIDE = 30
const COLOURS = ['#f07060', '#f0a020', '#80c060', '#60b0f0', '#a080e0']

const box = (colour: string) =>
  paint(SIDE, SIDE, (context) => {
    context.fillStyle = colour
    context.fillRect(0, 0, SIDE, SIDE)
    // Half-pixel coordinates put the one-pixel line exactly on a pixel row or column instead of
    // blurring it over two.
    context.strokeStyle = '#0004'
    context.strokeRect(4.5, 4.5, SIDE - 9, SIDE - 9)
  })

/** The scene gets a world with a wall at each edge. */
export async function openWorld(stage: Stage, debug = false): Promise<SceneWorld> {
  openScene(stage)
  await stage.physics!.init(debug)
  const world = stage.physics!.create_world('SCENE')!
  world.create_edges(Object.values(StageEdge))
  return world
}

export const boxes: Example = {
  title: 'The stack stands. Drag its boxes, throw them, and build another one.',
  renderers: ['canvas', 'webgl'],
  makers: allMakers,
  events: ['actor:drag_start', 'actor:drag_end'],
  async play(stage) {
    const world = await openWorld(stage)
    for (const [index, colour] of COLOURS.entries()) {
      const actor_id = `BOX_${index}`
      // Centres lie one side length apart, at -95, -65, -35, -5 and 25. The lowest box therefore
      // ends at -110, the bottom of a stage 220 units high, and the boxes touch without
      // overlapping.
      await cast(stage, actor_id, box(colour), [0, -95 + index * SIDE])
      const body = world.create_body({ actor_id, collidable: true, forceable: true })!
      body.set_fixed_rotation(false)
    }
  },
}
