import { expect, test, vi } from 'vitest'

import { onDeviceReady } from '#player/device/onDeviceReady.ts'

import { toviShell } from '../inShell.ts'
import { openWork, runProgram, watchLog } from '../openWork.ts'

openWork([])
onDeviceReady()
const readRotation = () => [
  runProgram('return Tovi.getGyroscopeRotationX()'),
  runProgram('return Tovi.getGyroscopeRotationY()'),
  runProgram('return Tovi.getGyroscopeCompassValue()'),
]

test('how the phone is held follows from gravity and the magnetic field', async () => {
  expect(readRotation()).toEqual([0, 0, 0])
  runProgram('Tovi.subscribeSensor()')
  const flat = { x: 0, y: 0, z: 9.81 }
  for (const [acceleration, magneticField, rotation] of [
    // On a table: its top to the north, to the east, to the west.
    [flat, { x: 0, y: 30, z: -40 }, [0, 0, 0]],
    [flat, { x: -30, y: 0, z: -40 }, [0, 0, 90]],
    [flat, { x: 30, y: 0, z: -40 }, [0, 0, 270]],
    // Falling, or where no field can be felt, it stays as it was.
    [{ x: 0, y: 0, z: 0.5 }, { x: 0, y: 30, z: -40 }, [0, 0, 270]],
    [flat, { x: 0, y: 0, z: -40 }, [0, 0, 270]],
    // Half upright, and leaning on its right side.
    [{ x: 0, y: 7, z: 7 }, { x: 0, y: -7, z: -50 }, [-45, 0, 0]],
    [{ x: -7, y: 0, z: 7 }, { x: 28, y: 30, z: -28 }, [0, 45, 0]],
  ] as const) {
    toviShell.hold({ acceleration, magneticField })
    await expect.poll(() => runProgram('return Tovi.getGyroscopeGravityZ()')).toBe(acceleration.z)
    await expect.poll(readRotation).toEqual(rotation)
  }
})

const start = () => runProgram('return Tovi.startVolumeSensorDetection()')
const stop = () => runProgram('return Tovi.stopVolumeSensorDetection()')
const volume = () => runProgram('return Tovi.getVolumeSensorCurrentValue()')

/** The microphones that are open at this moment. */
function watchMicrophones(): () => number {
  const tracks: MediaStreamTrack[] = []
  const { mediaDevices } = navigator
  const open = MediaDevices.prototype.getUserMedia.bind(mediaDevices)
  mediaDevices.getUserMedia = async (constraints) => {
    const stream = await open(constraints)
    tracks.push(...stream.getTracks())
    return stream
  }
  return () => tracks.filter(({ readyState }) => readyState === 'live').length
}

test('the microphone is open from start to stop, and only once', async () => {
  const openMicrophones = watchMicrophones()
  expect(volume()).toBe(-1)
  await Promise.all([start(), start()])
  await start()
  expect(openMicrophones()).toBe(1)
  // The test's microphone beeps.
  await expect.poll(volume).toBeGreaterThan(20)
  stop()
  expect([volume(), openMicrophones()]).toEqual([-1, 0])

  const isStarted = start()
  stop()
  await isStarted
  expect([volume(), openMicrophones()]).toEqual([-1, 0])
})

test('without the permission nothing is measured, and the author reads why', async () => {
  const log = watchLog()
  toviShell.refuse('RECORD_AUDIO')
  await start()
  expect(volume()).toBe(-1)
  expect(log).toMatchObject([{ type: 'warning', message: '未开启声音侦测权限，无法进行侦测' }])
  toviShell.grant('RECORD_AUDIO')

  // A plugin that breaks is no better, and the next start asks again.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(window.permissionHandler!, 'handleRequest').mockRejectedValueOnce(new Error('broken'))
  await start()
  expect(log).toHaveLength(2)
  await start()
  expect(volume()).toBeGreaterThan(-1)
  stop()
})
