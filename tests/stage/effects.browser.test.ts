import { afterEach, expect, test, vi } from 'vitest'

import { type EffectFilters, makeEffects } from '#stage/effects/effectFilters.ts'
import { type Anchor, SoftFilter } from '#stage/effects/softFilter.ts'

import { failToLoad } from '../failToLoad.ts'
import {
  type ActorSetting,
  addActor,
  closeStages,
  colourAt,
  drawPicture,
  openStage,
} from './openStage.ts'
import { mouseOn } from './pointer.ts'
import { valueOf } from './valueOf.ts'

afterEach(() => {
  closeStages()
  vi.restoreAllMocks()
})

/** An actor of 80 by 60 units in the middle, on a white stage. */
async function openWithEffects(picture: ActorSetting['picture'] = 'red') {
  const makers = { effects: makeEffects }
  const stage = await openStage({ resolution: 2, webgl: true, makers })
  stage.set_background_color(0xffffff)
  const actor = await addActor(stage, 'A', { picture, size: [80, 60] })
  return { stage, actor, effects: valueOf(actor.get_effects()) }
}

const HALVES = [['red', 'blue']]

test('a stage without WebGL, or without a maker, has no effects', async () => {
  const actor = await addActor(await openStage({ webgl: true }), 'A')
  expect(actor.get_effects().value).toMatchObject({
    error: { message: 'Effect not available. It needs support of WebGL.' },
  })
})

test.each<[name: string, colour: RegExp, set: (effects: EffectFilters) => void]>([
  ['brightness 0', /^#000000ff$/, (effects) => effects.set_brightness(0)],
  ['brightness 100', /^#ff0000ff$/, (effects) => effects.set_brightness(100)],
  ['brightness 250', /^#ffffffff$/, (effects) => effects.set_brightness(250)],
  ['saturation -150', /^#(\w\w)\1\1ff$/, (effects) => effects.set_saturate(-150)],
  ['hue 120', /^#00\w\w\w\wff$/, (effects) => effects.set_hue(120)],
])('%s turns red into %s', async (_, colour, set) => {
  const { stage, effects } = await openWithEffects()
  set(effects)
  expect(colourAt(stage, 0, 0)).toMatch(colour)
  expect(colourAt(stage, 60, 0)).toBe('#ffffffff')
})

test('values are kept within their limits, but for hue and brightness', async () => {
  const { effects } = await openWithEffects()
  effects.set_brightness(250)
  effects.set_saturate(150)
  effects.set_twist(-5)
  effects.set_pixelate(0)
  effects.set_ascii(1000)
  expect([effects.get_brightness(), effects.get_saturate(), effects.get_twist()]).toEqual([
    250, 100, 0,
  ])
  expect([effects.get_pixelate(), effects.get_ascii()]).toEqual([1, 60])
})

test('pixels and twists are as large on a fine canvas as on a coarse one, and follow', async () => {
  const { stage, actor, effects } = await openWithEffects(HALVES)
  effects.set_twist(18)
  for (const x of [0, 50, -80]) {
    actor.set_position_x(x)
    // Half a turn in the middle, none at the rim.
    expect([-3, 3].map((dx) => colourAt(stage, x + dx, 0))).toEqual(['#0000ffff', '#ff0000ff'])
  }
  actor.set_position_x(0)
  expect([-38, 38].map((x) => colourAt(stage, x, 0))).toEqual(['#ff0000ff', '#0000ffff'])
  effects.disable_effects()
  effects.set_pixelate(32)
  // Cells begin at the left edge: the second one reaches from -8 to 24.
  expect([-12, -4, 20].map((x) => colourAt(stage, x, 0).slice(0, 7))).toEqual([
    '#ff0000',
    colourAt(stage, 20, 0).slice(0, 7),
    colourAt(stage, -4, 0).slice(0, 7),
  ])
})

test('what an effect moves out of the picture’s box shows, too', async () => {
  const { stage, effects } = await openWithEffects()
  effects.set_twist(100)
  expect([0, 34, 45].map((y) => colourAt(stage, 0, y))).toEqual([
    '#ff0000ff',
    '#ff0000ff',
    '#ffffffff',
  ])
  effects.set_pixelate(1)
  expect(colourAt(stage, 0, 34)).toBe('#ff0000ff')
})

test('effects are off until they are set again, and a clone has those that are on', async () => {
  const { stage, actor, effects } = await openWithEffects()
  effects.set_saturate(-100)
  effects.set_brightness(0)
  expect(colourAt(stage, 0, 0)).toBe('#000000ff')
  effects.disable_effects()
  expect([colourAt(stage, 0, 0), effects.get_brightness()]).toEqual(['#ff0000ff', 100])
  effects.set_brightness(200)
  const clone = valueOf(actor.clone().get_effects())
  expect([clone.get_brightness(), clone.get_saturate()]).toEqual([200, 0])
  expect(clone.effect_filter_list.filter(Boolean)).toHaveLength(1)
  actor.set_visible(false)
  expect(colourAt(stage, 0, 0)).toBe('#ffffffff')
})

test('a scene’s effects change its background alone', async () => {
  const { stage } = await openWithEffects()
  await stage.textures.load_texture('GROUND', drawPicture(200, 100, [['lime']]))
  const scene = stage.data.get_internal_scene('STAGE')!
  scene.get_background().set_texture('GROUND')
  valueOf(scene.get_effects()).set_brightness(0)
  expect([colourAt(stage, 0, 0), colourAt(stage, 60, 0)]).toEqual(['#ff0000ff', '#000000ff'])
})

test('a displacement shifts when its map is there, keeps a good map, and lets presses through', async () => {
  const { stage, actor, effects } = await openWithEffects(HALVES)
  const [toLeft, toRight] = ['#ff8080', '#008080'].map((colour) => drawPicture(8, 8, [[colour]]))
  const middle = () => [-4, 4].map((x) => colourAt(stage, x, 0))
  const still = middle()
  effects.set_displacement(0, toRight!)
  effects.set_displacement(0, toLeft!)
  expect(middle()).toEqual(still)
  await expect.poll(middle).toEqual(['#0000ffff', '#0000ffff'])
  effects.set_displacement(0, 'data:image/png,broken')
  await failToLoad('data:image/png,broken')
  expect(middle()).toEqual(['#0000ffff', '#0000ffff'])
  effects.set_displacement(0, toRight!)
  await expect.poll(middle).toEqual(['#ff0000ff', '#ff0000ff'])
  const mouse = mouseOn(stage)
  stage.render()
  await mouse.press(0, 0)
  expect(actor.is_dragging()).toBe(true)
  await mouse.release(0, 0)
  actor.sprite.removeFromParent()
  expect(effects.set_displacement(1, toLeft!)?.error.message).toBe(
    'Init displacement filter failed.',
  )
})

test('a map that could not be loaded once is asked for again', async () => {
  const { stage, effects } = await openWithEffects(HALVES)
  const map = drawPicture(9, 9, [['#008080']])
  const decode = vi.spyOn(HTMLImageElement.prototype, 'decode')
  decode.mockRejectedValueOnce(new Error('offline'))
  const show = () => {
    effects.set_displacement(0, map)
    return colourAt(stage, 4, 0)
  }
  await expect.poll(show).toBe('#ff0000ff')
})

/** The corners of the actor's box, in stage units from the canvas's corner. */
const CORNERS = [
  [60, 20],
  [140, 20],
  [140, 80],
  [60, 80],
].map(([x, y]) => ({ x: x!, y: y! }))

test('a warp shows the picture where its triangles lie, as sharp as it was', async () => {
  const stripes = Array.from({ length: 80 }, (_, index) => (index % 2 ? 'red' : 'blue'))
  const { stage, actor } = await openWithEffects([stripes])
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  const triangles = [
    [0, 1, 2],
    [0, 2, 3],
  ] as const
  const still = CORNERS.map((corner): Anchor => [corner, corner])
  const filter = new SoftFilter({ max_num_anchors: 4, triangles, anchors: still })
  const row = (y: number) => [-39.5, -38.5, 0.5, 39.5].map((x) => colourAt(stage, x, y))
  const plain = row(0)
  actor.sprite.filters = [filter]
  expect([row(0), row(29), row(35)]).toEqual([plain, plain, Array(4).fill('#ffffffff')])
  const sunk = CORNERS.map((corner): Anchor => [corner, { x: corner.x, y: corner.y + 15 }])
  filter.set_anchors([...sunk, ...sunk], 200, 100)
  expect([row(20), row(-40)]).toEqual([Array(4).fill('#ffffffff'), plain])
  expect(error).toHaveBeenCalledOnce()
})
