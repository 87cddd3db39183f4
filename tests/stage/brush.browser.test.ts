import { afterEach, expect, test } from 'vitest'

import { addActor, closeStages, colourAt, openStage } from './openStage.ts'

afterEach(closeStages)

const EMPTY = '#00000000'
const RED = '#ff0000ff'

/** A pen without a picture of its own, on a transparent stage. */
async function penOn(setting: Parameters<typeof openStage>[0] = {}) {
  const stage = await openStage(setting)
  stage.set_background_alpha(0)
  const actor = await addActor(stage, 'PEN')
  actor.set_alpha(0)
  const pen = actor.get_brush()
  pen.set_color('ff0000')
  return { stage, actor, pen, at: (x: number, y: number) => colourAt(stage, x, y) }
}

test.each([1, 2, 0.5])(
  'lines and dots have their size at a resolution of %d',
  async (resolution) => {
    const { actor, pen, at } = await penOn({ resolution })
    pen.set_size(20)
    pen.set_pen_down()
    expect([at(0, 0), at(-7, 0), at(-12, 0)]).toEqual([RED, RED, EMPTY])
    actor.set_position(60, 0)
    pen.set_pen_up()
    actor.set_position(60, 40)
    expect([at(30, 7), at(30, -7), at(30, 12), at(60, 20)]).toEqual([RED, RED, EMPTY, EMPTY])
  },
)

test('a second "pen down" leaves no second dot, also in the middle of the view', async () => {
  const { pen, at } = await penOn()
  pen.set_size(10)
  pen.set_alpha(0.5)
  pen.set_pen_down()
  const once = at(0, 0)
  pen.set_pen_down()
  expect(at(0, 0)).toBe(once)
  expect(once).toBe('#ff000080')
})

test('a shape is filled with its colour, else the pen’s, never with the pen’s transparency', async () => {
  const { actor, pen, at } = await penOn()
  pen.set_alpha(0.2)
  const fill = (left: number) => {
    pen.set_fill_start()
    for (const [x, y] of [
      [0, 0],
      [40, 0],
      [40, 40],
      [0, 40],
    ] as const) {
      actor.set_position(left + x, y)
    }
    pen.draw_fill_pattern()
  }
  actor.set_position(-90, 0)
  fill(-90)
  pen.set_fill_color('0000ff')
  actor.set_position(10, 0)
  fill(10)
  pen.draw_fill_pattern()
  expect([at(-70, 20), at(30, 20), at(-20, 20)]).toEqual([RED, '#0000ffff', EMPTY])
})

test('a picture is stamped as it stands there: turned, mirrored, scaled', async () => {
  const { stage, at } = await penOn({ resolution: 2 })
  const actor = await addActor(stage, 'A', { picture: [['red', 'blue']], size: [20, 10] })
  actor.set_scale(2)
  actor.set_flipped('vertical')
  actor.set_rotation(Math.PI / 2)
  actor.get_brush().draw_image_stamp()
  actor.set_visible(false)
  expect([at(0, -10), at(0, 10), at(15, 0)]).toEqual(['#0000ffff', RED, EMPTY])
})

test('a word lies on the actor in units of the stage', async () => {
  const { actor, pen, at } = await penOn({ resolution: 2 })
  actor.set_position(40, 10)
  pen.draw_text_stamp('█', 20, 'center', 0)
  expect([at(40, 10), at(20, 10), at(40, 35)]).toEqual([RED, EMPTY, EMPTY])
})

test('one pen clears what the others drew, and a new size of the stage empties the layer', async () => {
  const { stage, pen, at } = await penOn()
  const other = await addActor(stage, 'B')
  other.set_alpha(0)
  for (const clear of [() => other.get_brush().clear(), () => stage.resize(300, 100)]) {
    pen.set_size(30)
    pen.set_pen_down()
    pen.set_pen_up()
    expect(at(0, 0)).toBe(RED)
    clear()
    expect(at(0, 0)).toBe(EMPTY)
  }
  pen.set_pen_down()
  expect([at(10, 0), at(-10, 0), at(20, 0)]).toEqual([RED, RED, EMPTY])
})

test('the layer of the pens moves to an actor’s depth and back when the actor goes', async () => {
  const { stage, pen, at } = await penOn()
  pen.set_size(10)
  pen.set_pen_down()
  for (const id of ['FIRST', 'SECOND']) await addActor(stage, id, { picture: 'blue' })
  const { value: scene } = stage.scenes.get_scene('STAGE')
  if (!('set_brush_target' in scene)) throw new Error('no scene')
  expect(at(0, 0)).toBe('#0000ffff')
  scene.set_brush_target('FIRST')
  scene.set_brush_target('SECOND')
  expect(at(0, 0)).toBe(RED)
  stage.actors.destroy_actor('FIRST')
  expect(scene.get_brush_target()?.id).toBe('SECOND')
  stage.actors.destroy_actor('SECOND')
  expect(scene.get_brush_target()).toBe(undefined)
  expect(at(0, 0)).toBe(RED)
})

test.each([
  [-30, 330],
  [725, 5],
])('a hue of %d is %d', async (hue, result) => {
  const { pen } = await penOn()
  pen.set_hue(hue)
  expect(pen.get_hue()).toBe(result)
})

test('hue, saturation and lightness follow the colour, and an unreadable one leaves them', async () => {
  const { pen } = await penOn()
  pen.set_color('00FF00FF')
  pen.set_color('#nothing')
  expect([pen.get_hue(), pen.get_saturation(), pen.get_brightness()]).toEqual([120, 1, 0.5])
  pen.set_brightness(2)
  expect(pen.get_color()).toBe('FFFFFF')
})
