/*
 * Times 60 frames of a heap of 200 boxes, through the stage with its physics and in a bare Box2D
 * world. Both are built from the same `places` and opened once, so a later run goes on with the
 * heap as the last one left it. The bare world counts in tenths of a pixel length, with y down, so
 * places are divided by 10 and y changes its sign.
 */
import { b2BodyType, b2PolygonShape, b2World } from '@box2d/core'

import { allMakers } from '#stage/components/allMakers.ts'
import { create_stage } from '#stage/components/createStage.ts'
import { StageEdge } from '#stage/stageTypes.ts'

import { timed, type Comparison } from '../comparison.ts'

const FRAMES = 60
const BOXES = 200
const SIDE = 40
const WIDTH = 720
const HEIGHT = 1280

/** In rows from the bottom up, with y up. */
const places = Array.from({ length: BOXES }, (_, index) => ({
  x: ((index % 14) - 6.5) * (SIDE + 2),
  y: Math.floor(index / 14) * (SIDE + 2) - HEIGHT / 2 + SIDE,
}))

async function openHeap() {
  const stage = create_stage(allMakers)
  const view = document.createElement('canvas')
  await stage.init({ renderer: { width: WIDTH, height: HEIGHT, view, forceCanvas: true } })
  stage.scenes.load_scene('SCENE')
  stage.scenes.set_current_scene('SCENE')
  const square = document.createElement('canvas')
  Object.assign(square, { width: SIDE, height: SIDE })
  square.getContext('2d')!.fillRect(0, 0, SIDE, SIDE)
  await stage.textures.load_texture('BOX', square)
  await stage.physics!.init()
  const world = stage.physics!.create_world('SCENE')!
  // Box2D skips bodies that sleep, so a heap that has come to rest would cost next to nothing. The
  // bare world does the same.
  world.world.SetAllowSleeping(false)
  world.create_edges(Object.values(StageEdge))
  for (const [index, position] of places.entries()) {
    const actor_id = `BOX_${index}`
    stage.actors.load_actor({ actor_id, parent_scene_id: 'SCENE', position })
    const actor = stage.data.get_internal_actor(actor_id)!
    actor.add_style({ style_id: 'BOX', texture_id: 'BOX', pivot: { x: 0, y: 0 } })
    actor.set_current_style('BOX')
    const body = world.create_body({ actor_id, collidable: true, forceable: true })!
    // Lets the boxes turn, as Box2D does by default in the bare world.
    body.set_fixed_rotation(false)
  }
  // The ticker is all that `ours` needs, as it drives the frames by hand.
  return stage.app.get_app().ticker
}

function openBareHeap() {
  const world = b2World.Create({ x: 0, y: 50 })
  world.SetAllowSleeping(false)
  const addBox = (x: number, y: number, half: number, type: b2BodyType) => {
    const body = world.CreateBody({ type, position: { x, y } })
    const shape = new b2PolygonShape().SetAsBox(half, half)
    body.CreateFixture({ shape, density: 1, friction: 0.3, restitution: 0.2 })
  }
  // The first box, at (-273, -600), comes to (-27.3, 60) here. `SetAsBox` takes half sides, so 40
  // pixels become 2.
  for (const { x, y } of places) addBox(x / 10, -y / 10, SIDE / 20, b2BodyType.b2_dynamicBody)
  for (const side of [-1, 1]) {
    // The walls are squares with half sides of 1000, moved out by as much, so the inner face of
    // the right one lies at x = 36, the edge of a view 720 wide.
    addBox(side * (WIDTH / 20 + 1000), 0, 1000, b2BodyType.b2_staticBody)
    addBox(0, side * (HEIGHT / 20 + 1000), 1000, b2BodyType.b2_staticBody)
  }
  return world
}

let heap: ReturnType<typeof openHeap> | undefined
let bareHeap: b2World | undefined

export const fallingBoxes: Comparison = {
  what: `${FRAMES} frames with ${BOXES} boxes that are awake`,
  against: 'the physics library alone, which draws nothing',
  wanted: 1.5,
  ours: async () => {
    const ticker = await (heap ??= openHeap())
    return timed(() => {
      // Moves the ticker's own clock on by a sixtieth of a second, so each step is equally long
      // however fast the loop runs.
      for (let frame = 0; frame < FRAMES; frame++) ticker.update(ticker.lastTime + 1000 / 60)
    })
  },
  bare: () => {
    const world = (bareHeap ??= openBareHeap())
    return timed(() => {
      for (let frame = 0; frame < FRAMES; frame++) {
        world.Step(1 / 60, {
          velocityIterations: 8,
          positionIterations: 3,
          particleIterations: 1,
        })
      }
    })
  },
}
