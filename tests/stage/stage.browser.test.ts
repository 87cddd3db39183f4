import { Ticker } from 'pixi.js'
import { afterEach, expect, test, vi } from 'vitest'

import { create_stage } from '#stage/components/createStage.ts'
import type { Point, Size } from '#stage/geometry.ts'
import type { Stage } from '#stage/stage.ts'

import { addActor, closeStages, colourAt, openStage } from './openStage.ts'

afterEach(() => {
  closeStages()
  vi.restoreAllMocks()
})

const nextFrame = () => new Promise(requestAnimationFrame)

const canvasOf = (stage: Stage) => stage.get_view()

test('the canvas has the asked pixels, and a transparent stage shows the page', async () => {
  const stage = await openStage({ width: 200, height: 100, resolution: 2 })
  expect([canvasOf(stage).width, canvasOf(stage).height]).toEqual([400, 200])
  expect(colourAt(stage, 0, 0)).toBe('#000000ff')
  stage.set_background_alpha(0)
  stage.set_background_color(0x00ff00)
  expect(colourAt(stage, 0, 0)).toBe('#00000000')
  stage.set_background_alpha(1)
  expect(colourAt(stage, 0, 0)).toBe('#00ff00ff')
  stage.resize(100, 50)
  expect([canvasOf(stage).width, canvasOf(stage).height]).toEqual([200, 100])
})

test.each([false, true])('what is read is what shows there, with WebGL: %s', async (webgl) => {
  const stage = await openStage({ resolution: 2, webgl })
  const picture = [
    ['red', 'lime'],
    ['blue', 'white'],
  ]
  const actor = await addActor(stage, 'A', { picture, size: [40, 40], position: [30, 10] })
  const corners = [20, 40].flatMap((x) => [20, 0].map((y) => colourAt(stage, x, y)))
  expect(corners).toEqual(['#ff0000ff', '#0000ffff', '#00ff00ff', '#ffffffff'])
  const [r, g, b] = stage
    .extract_canvas(278, 78, 4, 4)
    .getContext('2d')!
    .getImageData(3, 0, 1, 1).data
  expect([r, g, b]).toEqual([0, 255, 0])
  stage.set_background_color(0xff8800)
  expect(['#ff8800', '#00ff00'].map((colour) => actor.bumped_color(colour))).toEqual([true, false])
})

test('a callback or a picture that fails doesn’t stop the stage', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const stage = await openStage()
  const actor = await addActor(stage, 'A')
  const frames = vi.fn<() => void>()
  stage.add_rendering_update_listener(() => {
    throw new Error('broken')
  })
  stage.add_rendering_update_listener(frames)
  stage.start_rendering()
  await expect.poll(() => frames.mock.calls.length).toBeGreaterThan(2)
  expect(log).toHaveBeenCalledTimes(1)
  actor.set_position(50, 0)
  await nextFrame()
  await nextFrame()
  expect(await redPixels(await stage.get_screenshot({ scale: 1 }))).toEqual([140, 160])
})

test('a screenshot is of now, half as large and upside down where asked', async () => {
  const stage = await openStage()
  const actor = await addActor(stage, 'A', { size: [20, 100] })
  actor.set_position(-90, 0)
  expect(await redPixels(await stage.get_screenshot())).toEqual([0, 10])
  actor.set_position(0, 60)
  const flipped = await load(await stage.get_screenshot({ scale: 1, handstand: true }))
  expect([...flipped.getImageData(100, 0, 1, 1).data]).toEqual([0, 0, 0, 255])
  expect([...flipped.getImageData(100, 99, 1, 1).data]).toEqual([255, 0, 0, 255])
})

test.each<[part: [number, number, number, number], frame: Point & Size]>([
  [[-5, -5, 0, 0], { x: 0, y: 0, width: 1, height: 1 }],
  [[150, 10, 20, 60], { x: 99, y: 10, width: 1, height: 40 }],
])('the part %j of a canvas of 100 by 50 is %j', async (part, frame) => {
  const stage = await openStage({ width: 100, height: 50 })
  expect(stage.get_render_texture_frame(...part)).toEqual(frame)
  const canvas = stage.extract_canvas(...part)
  expect([canvas.width, canvas.height]).toEqual([frame.width, frame.height])
})

test('two stages share the bus and nothing else', async () => {
  const first = await openStage({ id: 'FIRST' })
  const second = await openStage({ id: 'SECOND' })
  await addActor(first, 'A', { picture: 'red' })
  await addActor(second, 'A', { picture: 'blue' })
  const resized: unknown[] = []
  const onResize = (payload: unknown) => resized.push(payload)
  first.events.add_listener('stage:resize', onResize)
  second.resize(100, 80)
  first.events.remove_listener('stage:resize', onResize)
  expect(resized).toEqual([{ target_id: 'SECOND', data: { width: 100, height: 80 } }])
  expect(first.get_view_size()).toEqual({ width: 200, height: 100 })
  expect([first, second].map((stage) => colourAt(stage, 0, 0))).toEqual(['#ff0000ff', '#0000ffff'])
})

test('beside a 2-D canvas a stage with WebGL shows twenty pictures, each in its place', async () => {
  const colours = Array.from({ length: 20 }, (_, index) => `#${(16 + 12 * index).toString(16)}8040`)
  const shown: string[][] = []
  for (const webgl of [false, true]) {
    const stage = await openStage({ id: `WEBGL ${webgl}`, webgl })
    for (const [index, picture] of colours.entries()) {
      await addActor(stage, picture, { picture, size: [10, 10], position: [10 * index - 95, 0] })
    }
    stage.render()
    shown.push(colours.map((_, index) => colourAt(stage, 10 * index - 95, 0)))
  }
  expect(shown[1]).toEqual(shown[0])
  expect(new Set(shown[0]).size).toBe(20)
})

test('a stage is initialised once', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const stage = create_stage()
  expect(() => stage.render()).toThrow('Application needs init before using.')
  const view = document.createElement('canvas')
  const renderer = { width: 10, height: 10, view, forceCanvas: true }
  const first = stage.init({ renderer })
  await stage.init({ renderer, id: 'SECOND' })
  await first
  expect(warn.mock.calls).toEqual([['Application cannot be reinitialized.']])
  expect(stage.app.name).toBe('stage')
  stage.destroy()
  expect(() => stage.render()).toThrow('Application needs init before using.')
})

test('a destroyed stage leaves no canvas, frame or listener', async () => {
  const leftListeners = watchListeners()
  const stage = await openStage()
  const actor = await addActor(stage, 'A')
  const ended = vi.fn<() => void>()
  const frames = vi.fn<() => void>()
  actor.add_listener('destroy', ended)
  actor.bumped_color('#ffffff')
  actor.get_brush().set_pen_down()
  stage.add_rendering_update_listener(frames)
  stage.start_rendering()
  await expect.poll(() => frames.mock.calls.length).toBeGreaterThan(0)
  const view = canvasOf(stage)
  stage.destroy()
  frames.mockClear()
  await nextFrame()
  expect(frames).not.toHaveBeenCalled()
  expect(ended).toHaveBeenCalledTimes(1)
  expect(view.isConnected).toBe(false)
  expect(leftListeners()).toEqual([])
  expect(Ticker.system.count).toBe(0)
})

test('a stage that is destroyed while it starts leaves nothing either', async () => {
  const leftListeners = watchListeners()
  const view = document.body.appendChild(document.createElement('canvas'))
  const stage = create_stage()
  const started = stage.init({ renderer: { width: 100, height: 50, view, forceCanvas: true } })
  stage.destroy()
  await started
  expect(view.isConnected).toBe(false)
  expect(leftListeners()).toEqual([])
  expect(Ticker.system.count).toBe(0)
})

/** Tells which listeners on the page, the window and canvases were added and not removed. */
function watchListeners(): () => string[] {
  const add = vi.spyOn(EventTarget.prototype, 'addEventListener')
  const remove = vi.spyOn(EventTarget.prototype, 'removeEventListener')
  return () => {
    const open: string[] = []
    const gone = remove.mock.calls.map(([type, listener]) => [type, listener] as const)
    for (const [type, listener] of add.mock.calls) {
      const index = gone.findIndex((call) => call[0] === type && call[1] === listener)
      if (index < 0) open.push(type)
      else gone.splice(index, 1)
    }
    return open
  }
}

async function load(url: string): Promise<CanvasRenderingContext2D> {
  const image = new Image()
  image.src = url
  await image.decode()
  const canvas = document.createElement('canvas')
  canvas.width = image.width
  canvas.height = image.height
  const context = canvas.getContext('2d')!
  context.drawImage(image, 0, 0)
  return context
}

/** Where red begins and ends in the middle row. */
async function redPixels(url: string): Promise<number[]> {
  const context = await load(url)
  const { width, height } = context.canvas
  const row = context.getImageData(0, Math.floor(height / 2), width, 1).data
  const red = Array.from({ length: width }, (_, x) => row[4 * x] === 255)
  return [red.indexOf(true), red.lastIndexOf(true) + 1]
}
