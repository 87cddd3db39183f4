import { afterEach, beforeAll, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'

import { delay } from '#base/timing.ts'
import { SoundModule, SoundRecorder } from '#stage/sound/soundModule.ts'
import { onSoundNotice } from '#stage/sound/soundNotices.ts'

import { watchStreams } from '../watchStreams.ts'

const { AudioPlayer, start_volume_measuring, stop_volume_measuring } = SoundModule

beforeAll(() => userEvent.click(document.body))

afterEach(async () => {
  await stop_volume_measuring()
  onSoundNotice(undefined)
  vi.restoreAllMocks()
})

const openStreams = (streams: MediaStream[]) =>
  streams.filter((stream) => stream.getTracks().some((track) => track.readyState === 'live')).length

test('it tells how loud it is until all sounds stop', async () => {
  const streams = watchStreams()
  const volumes: number[] = []
  await start_volume_measuring()
  await start_volume_measuring((volume) => volumes.push(volume))
  await start_volume_measuring(() => volumes.push(-1))
  // The false microphone beeps once a second.
  await expect.poll(() => Math.max(...volumes)).toBeGreaterThan(3)
  expect(volumes.every((volume) => Number.isInteger(volume) && volume >= 0 && volume < 256)).toBe(
    true,
  )
  AudioPlayer.stop_all_audio()
  const { length } = volumes
  await delay(100)
  expect([volumes.length - length, streams.length, openStreams(streams)]).toEqual([0, 1, 0])
})

test('stopped and started before the user has answered, it measures once', async () => {
  const streams = watchStreams(50)
  const first = vi.fn<() => void>()
  const second = vi.fn<() => void>()
  await start_volume_measuring(first)
  const stopped = stop_volume_measuring()
  await start_volume_measuring(second)
  await stopped
  await expect.poll(() => second.mock.calls.length).toBeGreaterThan(3)
  expect([first.mock.calls.length, streams.length, openStreams(streams)]).toEqual([0, 2, 1])
})

test('a refused microphone is told once, until the next stop', async () => {
  const notices: unknown[] = []
  onSoundNotice((notice) => notices.push(notice))
  const refusal = new DOMException('', 'NotAllowedError')
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockRejectedValue(refusal)
  const listener = () => {}
  await start_volume_measuring(listener)
  await start_volume_measuring(listener)
  await stop_volume_measuring()
  await start_volume_measuring(listener)
  await expect(new SoundRecorder().start_recording()).rejects.toBe(refusal)
  const notice = { type: 'notice', content: '未开启声音侦测权限，快去设置吧' }
  expect(notices).toEqual([notice, notice, { type: 'error', content: '需要开启浏览器录音设备' }])
})

test.each([
  ['Windows', '你的浏览器不支持录音，建议下载最新的谷歌浏览器'],
  ['iPhone; CPU iPhone OS 10_3 like Mac OS X', '系统版本太低，无法使用声音侦测'],
  ['iPhone; CPU iPhone OS 16_0 like Mac OS X', '你的浏览器不支持录音，建议下载最新的谷歌浏览器'],
  ['iPad; CPU OS 16_0 like Mac OS X', '系统版本太低，无法使用声音侦测'],
  ['Android; MicroMessenger', '微信端暂不支持声音侦测功能，可以在safari浏览器中运行作品'],
])('a page without microphone on %s says why', async (userAgent, content) => {
  const notices: unknown[] = []
  onSoundNotice((notice) => notices.push(notice))
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(userAgent)
  vi.spyOn(navigator, 'mediaDevices', 'get').mockReturnValue(undefined as never)
  await start_volume_measuring(() => {})
  expect(notices).toEqual([{ type: 'notice', content }])
})

test.each([
  ['the browser’s own', {}, /^audio\/webm/],
  ['a WAV', { sample_rate: 22050 }, /^audio\/wav/],
])('it records %s file again and again, and gives the microphone back', async (_, kind, type) => {
  const streams = watchStreams()
  const files: Blob[] = []
  const recorder = new SoundRecorder({ ...kind, on_stop: (file) => files.push(file) })
  for (let round = 1; round <= 2; round++) {
    await Promise.all([recorder.start_recording(), recorder.start_recording()])
    await delay(400)
    expect(recorder.is_recording()).toBe(true)
    recorder.stop_recording()
  }
  await expect.poll(() => files.length).toBe(2)
  for (const file of files) {
    expect(file.type).toMatch(type)
    const context = new AudioContext()
    const { duration } = await context.decodeAudioData(await file.arrayBuffer())
    await context.close()
    expect(duration).toBeGreaterThan(0.2)
    expect(duration).toBeLessThan(0.8)
  }
  expect([streams.length, openStreams(streams), recorder.if_recorder_work()]).toEqual([2, 0, false])
})

test('a recording that is given up is never handed over', async () => {
  const streams = watchStreams()
  const on_stop = vi.fn<(file: Blob) => void>()
  const recorder = new SoundRecorder({ on_stop })
  await recorder.start_recording()
  await delay(100)
  recorder.remove_recorder()
  await delay(200)
  expect([on_stop.mock.calls.length, openStreams(streams)]).toEqual([0, 0])
})

test('a recording that is stopped before the user has answered never begins', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const streams = watchStreams(50)
  const recorder = new SoundRecorder()
  const started = recorder.start_recording()
  recorder.stop_recording()
  await started
  expect([streams.length, openStreams(streams), recorder.is_recording()]).toEqual([1, 0, undefined])
  recorder.stop_recording()
  expect(warn.mock.calls).toEqual([['Recorder not prepared.'], ['You are not recording.']])
})
