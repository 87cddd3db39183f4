import { afterEach, expect, test, vi } from 'vitest'

import { SceneTransition } from '#stage/sceneTransition.ts'
import type { Stage } from '#stage/stage.ts'
import { TransitionType } from '#stage/stageTypes.ts'

import { closeStages, colourAt, drawPicture, openEmptyStage } from './openStage.ts'

afterEach(() => {
  closeStages()
  vi.useRealTimers()
})

const COLOURS = { RED: 'red', LIME: 'lime', BLUE: 'blue' }

/** Three scenes of these colours, the red one shown, and time that stands still. */
async function openScenes(webgl = false) {
  const makers = { transition: (app: Stage['app']) => new SceneTransition(app) }
  const stage = await openEmptyStage({ width: 200, height: 100, resolution: 2, webgl, makers })
  for (const [id, colour] of Object.entries(COLOURS)) {
    await stage.textures.load_texture(id, drawPicture(200, 100, [[colour]]))
    stage.scenes.load_scene(id, id)
  }
  stage.scenes.set_current_scene('RED')
  vi.useFakeTimers({ toFake: ['performance'] })
  const nodes = stage.data.get_scenes().map(({ container }) => container)
  const places = () => nodes.map(({ x, y }) => [Math.round(x), Math.round(y)])
  const visible = () => nodes.filter((node) => node.visible).map((node) => node.label)
  const wait = (ms: number) => {
    vi.advanceTimersByTime(ms)
    stage.app.get_app().ticker.update()
  }
  return { stage, nodes, places, visible, wait }
}

test.each([
  [TransitionType.SLIDE_UP, [0, -75], [0, 25], 500],
  [TransitionType.SLIDE_DOWN, [0, 75], [0, -25], 500],
  [TransitionType.SLIDE_LEFT, [-150, 0], [50, 0], 500],
  [TransitionType.SLIDE_RIGHT, [150, 0], [-50, 0], 500],
  [TransitionType.BOUNCE_UP, [0, 0], [0, 53], 1000],
  [TransitionType.BOUNCE_RIGHT, [0, 0], [-105, 0], 1000],
  [TransitionType.FADE_IN_OUT, [0, 0], [0, 0], 500],
])('%s has both scenes at %j and %j after 250 ms', async (type, out, into, duration) => {
  const { stage, nodes, places, visible, wait } = await openScenes()
  const done = vi.fn<() => void>()
  stage.scenes.set_transition_type(type)
  stage.scenes.set_current_scene('LIME', done)
  wait(250)
  expect(places()).toEqual([out, into, [0, 0]])
  expect(visible()).toEqual(['RED', 'LIME'])
  const isFading = type === TransitionType.FADE_IN_OUT
  expect(nodes.map(({ alpha }) => alpha)).toEqual(isFading ? [0.25, 0.75, 1] : [1, 1, 1])
  expect(stage.data.get_scenes().map(({ id }) => id)[2]).toBe(duration > 500 ? 'LIME' : 'BLUE')
  wait(duration - 249)
  expect(done).toHaveBeenCalledOnce()
  expect(visible()).toEqual(['LIME'])
  expect(nodes.map(({ alpha }) => alpha)).toEqual([1, 1, 1])
  expect(places().flat()).toEqual([0, 0, 0, 0, 0, 0])
  expect(stage.scenes.get_scene_ids()).toEqual(['RED', 'LIME', 'BLUE'])
})

test('a transition that is interrupted leaves nothing displaced, faded or on top', async () => {
  const { stage, nodes, places, visible, wait } = await openScenes()
  stage.scenes.set_transition_type('bounce_up')
  stage.scenes.set_current_scene('LIME')
  wait(250)
  stage.scenes.set_transition_type('fade_in_out')
  stage.scenes.set_current_scene('BLUE')
  expect(stage.scenes.get_scene_ids()).toEqual(['RED', 'LIME', 'BLUE'])
  expect(visible()).toEqual(['LIME', 'BLUE'])
  wait(250)
  stage.scenes.set_transition_type('none')
  stage.scenes.set_current_scene('RED')
  expect(visible()).toEqual(['RED'])
  expect(places().flat()).toEqual([0, 0, 0, 0, 0, 0])
  expect(nodes.map(({ alpha }) => alpha)).toEqual([1, 1, 1])
})

test('a scene that is destroyed on its way ends the transition', async () => {
  const { stage, nodes, wait } = await openScenes()
  const done = vi.fn<() => void>()
  stage.scenes.set_transition_type('slide_left')
  stage.scenes.set_current_scene('LIME', done)
  wait(100)
  stage.scenes.destroy_scene('RED')
  wait(1000)
  expect(done).not.toHaveBeenCalled()
  expect([nodes[1]!.x, nodes[1]!.visible]).toEqual([0, true])
})

test('a distortion shows the old scene first, though the new one is there already', async () => {
  const { stage, visible, wait } = await openScenes(true)
  const root = stage.app.get_app().stage
  stage.scenes.set_transition_type('distort')
  stage.scenes.set_current_scene('LIME')
  expect(visible()).toEqual(['LIME'])
  expect([colourAt(stage, 0, 0), colourAt(stage, 90, 40)]).toEqual(['#ff0000ff', '#ff0000ff'])
  wait(200)
  expect(colourAt(stage, 0, 0)).toMatch(/^#[1-9a-f]\w[1-9a-f]\w00ff$/)
  wait(401)
  expect(root.children).toHaveLength(1)
  expect(colourAt(stage, 0, 0)).toBe('#00ff00ff')
})
