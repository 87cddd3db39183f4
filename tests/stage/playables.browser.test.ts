/*
 * Checks videos and picture animations on a stage: what they show, when they tell their end and
 * when they fall silent. Each test records a short video of its own, loads it as a texture and
 * adds it through the playable manager. Playables with the same texture share one video element,
 * so the tests watch that element as well as the canvas. Videos run on the browser's clock and
 * have to be polled, while animations advance with the frames that a test runs.
 */
import { afterEach, expect, test, vi } from 'vitest'

import { allMakers } from '#stage/components/allMakers.ts'
import { stageEvents } from '#stage/stageEvents.ts'

import { playables } from './examples/playables.ts'
import { playExample } from './examples/playExample.ts'
import { recordVideo } from './examples/recordVideo.ts'
import { closeStages, colourAt, drawPicture, openStage, runFrames } from './openStage.ts'
import { valueOf } from './valueOf.ts'

afterEach(() => {
  closeStages()
  // Some spies sit on the console or on a browser prototype, so they would outlast the test that
  // set them.
  vi.restoreAllMocks()
})

/**
 * Grows with every opened video, so no two tests of the page use the same texture id.
 */
let clips = 0

/** A stage with a video of a fifth of a second as its only texture. */
async function openWithVideo(webgl = false) {
  const stage = await openStage({ makers: allMakers, webgl, resolution: 2 })
  const texture_id = `CLIP_${(clips += 1)}`
  const element = await recordVideo(200)
  await stage.textures.load_texture(texture_id, element)
  stage.components.init({ playable_manager: { parent_scene_id: 'STAGE' } })
  const manager = stage.components.get_playable_manager()!
  const video = valueOf(manager.add_video('VIDEO', texture_id, 1))
  return { stage, texture_id, element, manager, video }
}

/**
 * Recorded video does not keep colours exactly, so only the first digit of each part is tied down,
 * to two values. For example #1f4e79ff passes: 1, 4 and 7 fit, and the digits after them are free.
 */
const BLUE = /^#(1|2)\w(4|5)\w(7|8)\wff$/

test('a video moves, whatever the browser makes of its transparency', async () => {
  // Only the first video of a page asks, so this test stands before all others.
  vi.spyOn(WebGLRenderingContext.prototype, 'readPixels').mockImplementationOnce(() => {})
  const { stage, element } = await openWithVideo()
  const first = colourAt(stage, -60, 0)
  // Seeking changes the picture without playing. The new picture arrives some time later, which is
  // why the colour is polled.
  element.currentTime = element.duration
  await expect.poll(() => colourAt(stage, -60, 0)).not.toBe(first)
})

test.each([false, true])('a video shows before it plays, with WebGL: %s', async (webgl) => {
  const { stage, element } = await openWithVideo(webgl)
  expect(element.paused).toBe(true)
  expect(colourAt(stage, 70, 35)).toMatch(BLUE)
  expect(colourAt(stage, -60, 0)).not.toMatch(BLUE)
})

test('each playing tells its end once, also when the next one cuts it short', async () => {
  const { element, video } = await openWithVideo()
  const ends: string[] = []
  video.play({ on_complete: () => ends.push('first') })
  video.play({ on_complete: () => ends.push('second') })
  // The first end is told at once, inside the second call to play, and not when the video runs
  // out.
  expect(ends).toEqual(['first'])
  await expect.poll(() => ends).toEqual(['first', 'second'])
  let rounds = 0
  const again = () => {
    rounds += 1
    // This call passes no on_complete, yet the function hears three ends in all: playing again
    // without options keeps the one that was given before.
    if (rounds < 3) video.play()
  }
  video.play({ on_complete: again })
  await expect.poll(() => rounds).toBe(3)
  video.resume()
  // Resuming after the end must not start the video over, and the callbacks of earlier playings
  // stay quiet.
  expect([element.ended, ends.length]).toEqual([true, 2])
})

test('who plays a video that the browser refuses hears it', async () => {
  const { element, video } = await openWithVideo()
  const log: string[] = []
  const play = vi.spyOn(element, 'play')
  // An AbortError means that a later call broke off the playing, so it is not told as an error.
  // That playing still hears its end when the next one replaces it, which is the only "end" in the
  // log.
  for (const name of ['AbortError', 'NotAllowedError']) {
    play.mockRejectedValueOnce(new DOMException(`${name} it is`, name))
    video.play({ on_error: (message) => log.push(message), on_complete: () => log.push('end') })
    // Lets the rejected promise be handled before the next playing starts.
    await new Promise((resolve) => setTimeout(resolve))
  }
  video.play({ on_complete: () => log.push('played') })
  // The refused playing has told its error, so the third call adds no second "end" for it.
  expect(log).toEqual(['end', 'NotAllowedError it is'])
})

test('a video falls silent with the last of those that show it', async () => {
  const { stage, texture_id, element, manager, video } = await openWithVideo()
  valueOf(manager.add_video('OTHER', texture_id, 1))
  // Starting again at each end keeps the short clip running for the rest of the test.
  video.play({ on_complete: () => video.play() })
  await expect.poll(() => element.paused).toBe(false)
  manager.destroy_playable('VIDEO')
  expect(element.paused).toBe(false)
  const frame = { width: 10, height: 10, error_message: '' }
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // Using the id OTHER again replaces the last playable that showed the clip, and that must pause
  // it. With a frame given, a missing texture still yields a playable instead of a failure.
  const missing = valueOf(manager.add_video('OTHER', 'MISSING', 1, frame))
  expect(element.paused).toBe(true)
  expect([manager.playable_container.children, manager.get_all_videos()]).toEqual([
    [missing.container],
    [missing],
  ])
  stage.destroy()
  expect(manager.playables.size).toBe(0)
})

test('what can’t be shown is told', async () => {
  const { stage, manager } = await openWithVideo()
  await stage.textures.load_texture('PICTURE', drawPicture(10, 10, [['red']]))
  expect(
    [
      manager.add_video('A', 'MISSING').value,
      manager.add_video('A', 'PICTURE').value,
      manager.add_animated_actor('A', ['PICTURE', 'MISSING']).value,
      manager.add_animated_actor('VIDEO', []).value,
      manager.destroy_playable('A'),
    ].map((failure) => failure && 'error' in failure && failure.error.message),
  ).toEqual([
    'Can not find texture with texture id MISSING',
    'texture is not video-based',
    'Can not find texture with texture_id MISSING',
    'animation VIDEO has no pictures',
    'Can not find video with id A',
  ])
  // The failed attempt to add an animation under the id VIDEO must not have removed the video of
  // that name.
  expect(manager.get_video()!.get_id()).toBe('VIDEO')
})

test.each([false, true])(
  'a video whose texture is destroyed stands still and silent, with WebGL: %s',
  async (webgl) => {
    const { stage, texture_id, element, video } = await openWithVideo(webgl)
    // Without the loop the clip could end by itself, and the pause below would prove nothing.
    element.loop = true
    video.play()
    await expect.poll(() => element.paused).toBe(false)
    stage.textures.destroy_texture(texture_id)
    expect(element.paused).toBe(true)
    // The last picture stays visible although its texture is gone.
    expect(colourAt(stage, 70, 35)).toMatch(BLUE)
  },
)

test('an animation plays once, on the stage’s own frames', async () => {
  const { stage, manager } = await openWithVideo()
  const colours = ['red', 'lime', 'blue']
  for (const colour of colours) {
    await stage.textures.load_texture(colour, drawPicture(20, 20, [[colour]]))
  }
  const animation = valueOf(manager.add_animated_actor('ANIMATION', colours, 1))
  const ended = vi.fn<() => void>()
  animation.play({ on_complete: ended })
  const wait = (frames: number) => runFrames(stage, frames)
  // A picture stands for 6 frames, so frame 7 shows the second of three. The 20 frames of the
  // pause don't count: 10 more make 17, still the third picture, and the end comes at 18.
  wait(7)
  expect(colourAt(stage, 0, 0)).toBe('#00ff00ff')
  animation.pause()
  wait(20)
  animation.resume()
  wait(10)
  expect([colourAt(stage, 0, 0), ended.mock.calls.length]).toEqual(['#0000ffff', 0])
  wait(2)
  expect([animation.ended, ended.mock.calls.length]).toEqual([true, 1])
  // Playing again after the end must not tell the old end a second time.
  animation.play()
  expect(ended).toHaveBeenCalledOnce()
})

test('what is removed when it hears its end stays still, though it was to play again', async () => {
  const { stage, manager, video, element } = await openWithVideo()
  await stage.textures.load_texture('red', drawPicture(20, 20, [['red']]))
  const animation = valueOf(manager.add_animated_actor('ANIMATION', ['red'], 1))
  for (const playable of [video, animation]) {
    playable.play({ on_complete: () => manager.destroy_playable(playable.get_id()) })
    // This call ends the first playing, whose callback destroys the playable while play is still
    // at work. The rest of play must notice that and not start it again.
    playable.play()
  }
  expect([element.paused, manager.playables.size]).toEqual([true, 0])
})

test.each(['canvas', 'webgl'] as const)(
  'a video is dragged within the view on %s',
  async (kind) => {
    const log: unknown[] = []
    const onSelect = ({ id }: { id: string }) => log.push(id)
    const onEnd = (payload: unknown) => log.push(payload)
    stageEvents.add_listener('video:selected', onSelect)
    stageEvents.add_listener('video:drag_end', onEnd)
    const { drag } = await playExample(playables, kind)
    await drag([-60, 60], [-100, 80], [-155, 105])
    // The emitter is imported from a module and shared beyond this stage, so the listeners have to
    // be taken off by hand.
    stageEvents.remove_listener('video:selected', onSelect)
    stageEvents.remove_listener('video:drag_end', onEnd)
    expect(log).toEqual(['VIDEO', { target_id: 'VIDEO', data: { position: { x: -80, y: 65 } } }])
  },
)
