import { Text } from 'pixi.js'
import { afterEach, expect, test, vi } from 'vitest'

import { allMakers } from '#stage/components/allMakers.ts'
import { CameraStatus } from '#stage/stageTypes.ts'

import { iconSheet } from '../examples/iconSheet.ts'
import { closeStages, colourAt, openStage, runFrames } from '../openStage.ts'
import { watchStreams } from '../watchStreams.ts'

afterEach(() => {
  closeStages()
  vi.restoreAllMocks()
})

test('the grid names the stage’s units, and follows the size of its own stage', async () => {
  const stage = await openStage({ width: 360, height: 640, makers: allMakers, resolution: 2 })
  stage.components.init({ grid: true })
  const grid = stage.components.get_grid()!
  const before = colourAt(stage, -150, 0)
  grid.set_visible(true)
  expect(colourAt(stage, -150, 0)).not.toBe(before)
  const labels = () =>
    grid.grid.children
      .filter((child) => child instanceof Text)
      .map(({ text, x, y }) => [text, x, 0 - y])
  const all = labels()
  expect(all).toContainEqual(['-100', -95, -5])
  expect(all).toContainEqual(['300', 5, 295])
  // Each has its shadow.
  expect(all.length).toBe(2 * (7 + 2 + 2))
  stage.events.fire('stage:resize', { target_id: 'OTHER', data: { width: 100, height: 100 } })
  expect(labels()).toEqual(all)
  stage.resize(100, 100)
  expect(labels().map(([text]) => text)).toEqual(['0', '0', 'X', 'X', 'Y', 'Y'])
})

const VGA = { video: { width: 640, height: 480 } }

async function openCamera(webgl = false) {
  const stage = await openStage({
    width: 180,
    height: 320,
    makers: allMakers,
    resolution: 2,
    webgl,
  })
  stage.components.init({ camera: { parent_scene_id: 'STAGE' } })
  return { stage, camera: stage.components.get_camera()! }
}

test.each([false, true])('the camera fills the view, mirrored, WebGL: %s', async (webgl) => {
  const streams = watchStreams()
  const { stage, camera } = await openCamera(webgl)
  const turningOn = camera.turn_on(VGA)
  expect(camera.turn_on(VGA)).toBe(turningOn)
  await turningOn
  await camera.turn_on(VGA)
  expect(streams.length).toBe(1)
  const { scale, visible } = camera.sprite
  expect([scale.x, scale.y, visible]).toEqual([-2 / 3, 2 / 3, true])
  // The false camera is green.
  await expect.poll(() => colourAt(stage, 80, 0)).toMatch(/^#00[789]\w00ff$/)
  expect(camera.get_image_data()).toMatchObject({ width: 640, height: 480 })
  expect(camera.get_image_data({ width: 10, height: 20 })).toMatchObject({ width: 10, height: 20 })
  camera.turn_off()
  expect(streams[0]!.getTracks().map(({ readyState }) => readyState)).toEqual(['ended'])
  expect([camera.get_image_data(), camera.sprite.visible]).toEqual([undefined, false])
  await camera.turn_on(VGA)
  await expect.poll(() => colourAt(stage, 80, 0)).toMatch(/^#00[789]\w00ff$/)
  stage.destroy()
  expect(streams[1]!.active).toBe(false)
})

test('a camera that is turned off before it starts stays off', async () => {
  const streams = watchStreams(50)
  const { camera } = await openCamera()
  const turningOn = camera.turn_on(VGA)
  camera.turn_off()
  await turningOn
  expect(streams).toEqual([])
  await expect.poll(() => streams.map(({ active }) => active)).toEqual([false])
  expect(camera.camera_status).toBe(CameraStatus.TURN_OFF)
})

test('a refused camera is asked for again after it was turned off', async () => {
  const refusal = new DOMException('', 'NotAllowedError')
  const ask = vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockRejectedValue(refusal)
  const { camera } = await openCamera()
  await expect(camera.turn_on(VGA)).rejects.toBe(refusal)
  await expect(camera.turn_on(VGA)).rejects.toBe(refusal)
  camera.turn_off()
  await expect(camera.turn_on(VGA)).rejects.toBe(refusal)
  expect(ask).toHaveBeenCalledTimes(2)
})

test('the banner spins while it shows, and forgets its text', async () => {
  const stage = await openStage({ makers: allMakers })
  stage.set_background_color(0xffffff)
  stage.components.init({ vosk_loader: { url: iconSheet() } })
  const banner = stage.components.get_vosk_loader()!
  banner.show('Loading')
  await expect.poll(() => banner.loading_icon.texture.width).toBe(40)
  runFrames(stage, 60)
  expect(banner.loading_icon.rotation).toBeCloseTo(-6)
  expect(colourAt(stage, -95, 45)).toBe('#333333ff')
  banner.hide()
  runFrames(stage, 60)
  banner.show()
  expect([banner.loading_icon.rotation.toFixed(3), banner.name_text.text]).toEqual(['-6.000', ''])
})
