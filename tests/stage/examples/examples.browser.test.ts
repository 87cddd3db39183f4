/*
 * Plays the examples in a browser and checks what they show and what they leave behind. The first
 * test runs over the whole table of examples; the others drag with stage coordinates and then read
 * positions, sizes or pixel colours. Results that need some frames to appear are polled.
 */
import { afterEach, expect, test, vi } from 'vitest'

import { stageEvents } from '#stage/stageEvents.ts'

import { closeStages, colourAt } from '../openStage.ts'
import { watchStreams } from '../watchStreams.ts'
import { bounces } from './bounces.ts'
import { clones } from './clones.ts'
import { colours } from './colours.ts'
import { drags } from './drags.ts'
import { examples } from './examples.ts'
import { playExample } from './playExample.ts'
import { scenes } from './scenes.ts'

// Restoring the mocks matters because the spies sit on the shared stageEvents, where they would
// otherwise go on recording in later tests.
afterEach(() => {
  closeStages()
  vi.restoreAllMocks()
})

test.each(Object.entries(examples))('%s leaves nothing on the page', async (_, example) => {
  // The spies are set before the example starts, so that they also see listeners added during its
  // setup.
  const added = vi.spyOn(stageEvents, 'add_listener')
  const removed = vi.spyOn(stageEvents, 'remove_listener')
  const streams = watchStreams()
  const { renderers = ['canvas'] } = example
  const renderer = renderers.includes('canvas') ? 'canvas' : 'webgl'
  const { stage } = await playExample(example, renderer)
  await new Promise(requestAnimationFrame)
  stage.destroy()
  const ended = removed.mock.calls.map(([, callback]) => callback)
  // Listeners are matched by callback alone: one counts as removed if its callback was passed to
  // any remove_listener call. The names of the remaining events make a failure readable.
  const left = added.mock.calls.filter(([, callback]) => !ended.includes(callback))
  expect(left.map(([event]) => event)).toEqual([])
  // A camera may still be starting when the stage is destroyed, so its stream gets time to end.
  await expect.poll(() => streams.some(({ active }) => active)).toBe(false)
})

const rounded = ({ x, y }: { x: number; y: number }) => [Math.round(x), Math.round(y)]

test('faces follow the mouse, but for the grey one, and the red one stays inside', async () => {
  const { find, drag } = await playExample(drags)
  await drag([60, 40], [40, 20], [20, 0])
  await drag([60, -50], [0, 0])
  await drag([-60, -50], [-100, -80], [-159, -109])
  // Held at its centre, the ring must not move. The next drag grips the rim 32 units higher and
  // goes down by 20, which takes the centre from y = 40 to 20.
  await drag([-60, 40], [0, 100])
  await drag([-60, 72], [-60, 60], [-60, 52])
  expect(rounded(find('BLUE').get_position())).toEqual([20, 0])
  expect(rounded(find('GREY').get_position())).toEqual([60, -50])
  expect(rounded(find('RED').get_position())).toEqual([-159, -109])
  expect(rounded(find('RING').get_position())).toEqual([-60, 20])
})

test('a pressed face makes a smaller clone that faces the other way', async () => {
  const { stage, find, drag } = await playExample(clones)
  await drag([0, 0])
  // The parent was cast first, so the second id belongs to the clone.
  const [, id] = stage.actors.get_actor_ids()
  // The tween takes 0.4 seconds, hence the polling. The first clone has the angle 2 * 2.4 = 4.8,
  // so x settles at 10.
  await expect
    .poll(() => Math.round(find(id!).get_position().x))
    .toBe(Math.round(110 * Math.cos(4.8)))
  expect(find(id!).get_scale().x).toBeCloseTo(0.8)
  expect(find(id!).get_vertical_flipped()).toBe(true)
})

test('a face grows over the green field only', async () => {
  const { find, drag } = await playExample(colours)
  const size = () => find('FACE').get_scale().x
  expect(size()).toBe(1)
  await drag([0, 60], [0, 0], [0, -50])
  await expect.poll(size).toBe(1.4)
  await drag([0, -50], [-60, -50], [-110, -50])
  await expect.poll(size).toBe(1)
})

test('bouncing faces never leave', async () => {
  const { stage, find } = await playExample(bounces)
  const places = new Set<number>()
  for (let frame = 0; frame < 60; frame++) {
    await new Promise(requestAnimationFrame)
    for (const id of ['TURNS', 'LOOKS', 'NEVER']) {
      // Checked in each frame, since a face that slipped out and came back would pass a single
      // check at the end.
      expect(find(id).has_left_stage()).toBe(false)
      places.add(Math.round(find(id).get_position().x))
    }
  }
  // Sixty frames of three faces give 180 samples; more than 30 distinct values show that the faces
  // really moved.
  expect(places.size).toBeGreaterThan(30)
  expect(find('LOOKS').get_pixi_rotation()).toBe(0)
  expect(find('TURNS').get_pixi_rotation()).not.toBe(0)
  stage.stop_rendering()
})

test('a click leads to the next scene, and its picture fills more of the view', async () => {
  const { stage, drag } = await playExample(scenes)
  const sky = '#a0d8f0ff'
  // At first the left point lies outside the picture and shows white, while the upper middle shows
  // its sky. After the click the sky reaches the left point too.
  expect([colourAt(stage, -150, 100), colourAt(stage, 0, 100)]).toEqual(['#ffffffff', sky])
  await drag([0, 0])
  expect(stage.scenes.get_current_scene()).toBe('cover')
  expect(colourAt(stage, -150, 100)).toBe(sky)
})
