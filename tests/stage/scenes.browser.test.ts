/*
 * Checks scenes and their backgrounds by reading colours from the canvas. The background is a
 * picture of four coloured fields, and the colours near the four corners of the stage are put
 * together as one short word. Fitting, moving, mirroring and turning then show as a different
 * order of letters: "rgby" is the untouched picture and "gryb" has left and right swapped. The
 * last tests cover the change between scenes and the failures that loading returns.
 */
import { afterEach, expect, test, vi } from 'vitest'

import type { SceneBackground } from '#stage/sceneBackground.ts'
import type { Stage } from '#stage/stage.ts'
import { type AdaptionMode, RotationType } from '#stage/stageTypes.ts'

import { addActor, closeStages, colourAt, drawPicture, openStage } from './openStage.ts'

afterEach(closeStages)

const EMPTY = '#00000000'
/**
 * A colour that is not listed stays in the word as it is, so a blended or wrong one shows up in
 * the failure message.
 */
const NAMES: Record<string, string> = {
  [EMPTY]: '.',
  '#ff0000ff': 'r',
  '#00ff00ff': 'g',
  '#0000ffff': 'b',
  '#ffff00ff': 'y',
}

/** A picture of 40 by 20 with four fields on a stage of 200 by 200. */
async function withBackground(adaption?: AdaptionMode) {
  // The stage is square and the picture twice as wide as high, so stretching, covering and
  // containing give different results.
  const stage = await openStage({ width: 200, height: 200, resolution: 2 })
  // With a clear stage behind it, a place that the background leaves free reads as a dot.
  stage.set_background_alpha(0)
  const fields = [
    ['red', 'lime'],
    ['blue', 'yellow'],
  ]
  await stage.textures.load_texture('FIELDS', drawPicture(40, 20, fields))
  const background = backgroundOf(stage)
  background.set_texture('FIELDS', { adaption })
  return { stage, background }
}

function backgroundOf(stage: Stage): SceneBackground {
  const { value } = stage.scenes.get_scene('STAGE')
  // A missing scene comes back as a failure in the same field, so the check also narrows the type.
  if (!('get_background' in value)) throw new Error('no scene')
  return value.get_background()
}

/** Up left, up right, down left and down right, away from where the fields meet. */
const corners = (stage: Stage) =>
  [
    [-60, 60],
    [60, 60],
    [-60, -60],
    [60, -60],
  ]
    .map(([x, y]) => colourAt(stage, x!, y!))
    .map((colour) => NAMES[colour] ?? colour)
    .join('')

// Contained, the picture grows five times to 200 by 100 and ends at a height of 50. The corners at
// 60 are therefore empty, while the points 5 beside the middle are covered.
test.each<[AdaptionMode, string, string]>([
  ['stretch', 'rgby', 'rgby'],
  ['cover', 'rgby', 'rgby'],
  ['contain', '....', 'rgby'],
])('a background that is to %s fills %s at the corners', async (adaption, atCorners, atMiddle) => {
  const { stage } = await withBackground(adaption)
  const middle = [
    [-5, 5],
    [5, 5],
    [-5, -5],
    [5, -5],
  ].map(([x, y]) => NAMES[colourAt(stage, x!, y!)])
  expect(corners(stage)).toBe(atCorners)
  expect(middle.join('')).toBe(atMiddle)
})

test('a background keeps its way to fit when it is told an unknown one', async () => {
  const { stage, background } = await withBackground('contain')
  background.set_adaption_mode('none' as AdaptionMode)
  // Dots prove that "contain" still holds, as both other modes would colour the corners.
  expect(corners(stage)).toBe('....')
})

test('an enlarged background shows its own colours up to the rim', async () => {
  const { stage } = await withBackground('stretch')
  // At two pixels per unit these are the outermost columns. Smoothing there must not mix in the
  // opposite side or the empty surroundings.
  const rims = [-99.5, 99.5].map((x) => NAMES[colourAt(stage, x, 50)])
  expect(rims).toEqual(['r', 'g'])
})

test('a moved background comes round again, and a new size puts it back', async () => {
  const { stage, background } = await withBackground('stretch')
  // The background is 200 wide, so a shift of 100 swaps its halves. A shift of 300 is one full
  // round more and looks the same.
  background.set_position(100, 0)
  expect(corners(stage)).toBe('gryb')
  background.set_position(300, 0)
  expect(corners(stage)).toBe('gryb')
  background.set_scale(2)
  // At twice the scale a round is 400 long, so this place has to look just like 0.
  background.set_position(400, 0)
  const far = corners(stage)
  background.set_position(0, 0)
  expect(corners(stage)).toBe(far)
  stage.resize(220, 200)
  expect(background.get_position()).toEqual({ x: 0, y: 0 })
  expect(corners(stage)).toBe('rgby')
})

test('a background mirrors its sides, and turns or only looks left', async () => {
  const { stage, background } = await withBackground('stretch')
  background.set_flipped('vertical')
  expect(corners(stage)).toBe('gryb')
  // A second call with the same direction undoes the first, and the picture is upright again
  // before the next case.
  background.set_flipped('vertical')
  background.set_flipped('horizontal')
  expect(corners(stage)).toBe('byrg')
  background.set_flipped('horizontal')
  background.set_rotation(Math.PI)
  expect(corners(stage)).toBe('ybgr')
  // With this type half a turn becomes a mirrored picture: left and right swap, but up stays up,
  // unlike "ybgr" before.
  background.set_rotation_type(RotationType.LEFT_RIGHT)
  expect(corners(stage)).toBe('gryb')
  background.set_rotation(0)
  expect(corners(stage)).toBe('rgby')
  expect(background.set_texture('missing')?.error.message).toBe(
    'Cannot find texture missing. Please load texture first',
  )
})

test('one scene shows at a time, and the others keep their actors', async () => {
  const stage = await openStage()
  await addActor(stage, 'A', { picture: 'red' })
  stage.scenes.load_scene('NEXT')
  await addActor(stage, 'B', { picture: 'blue', scene: 'NEXT' })
  // Loading a second scene does not switch to it, so the red actor is still on view.
  expect(colourAt(stage, 0, 0)).toBe('#ff0000ff')
  const changes: unknown[] = []
  const onChange = (id: unknown) => changes.push(id)
  stage.events.add_listener('scene:current_scene_changed', onChange)
  const done = vi.fn<() => void>()
  stage.scenes.set_current_scene('NEXT', done)
  // The scene is already current, so this call neither runs the callback nor tells a change.
  stage.scenes.set_current_scene('NEXT', done)
  stage.events.remove_listener('scene:current_scene_changed', onChange)
  expect(done).toHaveBeenCalledTimes(1)
  expect(changes).toEqual(['NEXT'])
  expect(colourAt(stage, 0, 0)).toBe('#0000ffff')
  // Ids are listed across scenes, including the one that is hidden.
  expect(stage.actors.get_actor_ids()).toEqual(['A', 'B'])
  expect(stage.scenes.destroy_scene('NEXT').value).toEqual({ scene_ids: ['STAGE'] })
  // No other scene takes the place of a destroyed current one. It has to be chosen explicitly.
  expect(stage.scenes.get_current_scene()).toBe(undefined)
  expect(stage.actors.get_actor_ids()).toEqual(['A'])
})

// The messages double as test names. The third case puts A into another scene and still fails,
// because actor ids are unique on the whole stage and not per scene.
test.each<[string, (stage: Stage) => { value: unknown }]>([
  [
    'Scene STAGE already exists. Please use new scene id',
    ({ scenes }) => scenes.load_scene('STAGE'),
  ],
  [
    'Cannot find texture missing. Please load texture first',
    ({ scenes }) => scenes.load_scene('S', 'missing'),
  ],
  [
    'Actor A already exists. Please use new actor id',
    ({ actors }) => actors.load_actor({ actor_id: 'A', parent_scene_id: 'OTHER' }),
  ],
  [
    'Scene missing should be loaded before loading actor B',
    ({ actors }) => actors.load_actor({ actor_id: 'B', parent_scene_id: 'missing' }),
  ],
])('%s', async (message, act) => {
  const stage = await openStage()
  stage.scenes.load_scene('OTHER')
  await addActor(stage, 'A')
  // Failures are returned as values, so nothing has to be caught here.
  expect(act(stage).value).toMatchObject({ type: 'error_msg', error: { message } })
})
