import type { Howl } from 'howler'
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'

import { delay } from '#base/timing.ts'
import { AudioPlayer } from '#stage/sound/audioPlayer.ts'
import { loadSoundLibrary } from '#stage/sound/soundLibrary.ts'

import { startServices } from '../../../services.ts'
import { tone } from '../../../stage/sound/tone.ts'
import { openWork, runProgram, watchLog, widgetRecord } from '../../openWork.ts'

const services = await startServices()
const speechRoute = 'POST /public-api/baidu-openapi/text2audio'

const song = { id: 'S1', name: '歌.mp3', cdnUrl: tone(9) }
// A sound that isn't uploaded, since its author has never signed in.
const bell = { id: 'S2', name: '铃', cdnUrl: '', source: tone(9) }

const run = (text: string) => runProgram(`return (async () => { ${text} })()`) as Promise<unknown>

beforeAll(async () => {
  await loadSoundLibrary()
  await userEvent.click(document.body)
})

const load = vi.spyOn(AudioPlayer, 'load')
const handle = () => load.mock.results.at(-1)!.value as Howl
const numbers = () => [handle().volume(), handle().rate()]

let widgetCount = 0
let id: string

beforeEach(() => {
  AudioPlayer.stop()
  id = `AUDIO_WIDGET_${++widgetCount}`
  const attributes = { fileId: '歌.mp3', audioVolume: 50, audioRate: 200 }
  openWork([widgetRecord({ id, attributes })], { soundFileMap: { S1: song, S2: bell } })
})

test('the widget plays its sound once, pauses it, goes on, and begins anew after a stop', async () => {
  const start = vi.spyOn(AudioBufferSourceNode.prototype, 'start')
  await run(`Tovi.audioPlaySound('${id}'); Tovi.audioPlaySound('${id}')`)
  await expect.poll(() => handle().playing()).toBe(true)
  expect(load.mock.lastCall![1]).toBe(song.cdnUrl)
  await expect.poll(() => handle().seek()).toBeGreaterThan(0.1)
  await run(`Tovi.audioPlaySound('${id}'); Tovi.audioPauseSound('${id}')`)
  // The sound may still be starting, and pauses then.
  await expect.poll(() => handle().playing()).toBe(false)
  expect(start).toHaveBeenCalledOnce()
  const paused = handle().seek()
  await run(`Tovi.audioPlaySound('${id}')`)
  expect(handle().seek()).toBeGreaterThanOrEqual(paused)
  await run(`Tovi.audioStopSound('${id}')`)
  await expect.poll(() => [handle().playing(), handle().seek()]).toEqual([false, 0])
})

test('a sound that was paused before it had loaded keeps silent', async () => {
  await run(`Tovi.audioPlaySound('${id}'); Tovi.audioPauseSound('${id}')`)
  await expect.poll(() => handle().state()).toBe('loaded')
  await delay(50)
  expect(handle().playing()).toBe(false)
})

test('an iPhone’s sound takes what it is told while it starts', async () => {
  const iPhone = vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('iPhone')
  await run(`Tovi.audioPauseSound('${id}')`)
  iPhone.mockRestore()
  await expect.poll(() => handle().state()).toBe('loaded')
  await run(`
    Tovi.audioPlaySound('${id}')
    Tovi.audioSetVolume('${id}', 80)
    Tovi.audioStopSound('${id}')
    Tovi.audioSetRate('${id}', 100)
    Tovi.audioPlaySound('${id}')`)
  await expect.poll(numbers).toEqual([0.8, 1])
  await delay(50)
  expect(handle().playing()).toBe(true)
  await run(`
    Tovi.audioStopSound('${id}')
    Tovi.audioPlaySound('${id}')
    Tovi.audioPauseSound('${id}')`)
  await expect.poll(() => handle().playing()).toBe(false)
})

test('an iPhone’s sound goes on at the next press when a call or pulled out headphones have paused it', async () => {
  const iPhone = vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('iPhone')
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play')
  await run(`Tovi.audioPlaySound('${id}')`)
  iPhone.mockRestore()
  await expect.poll(() => handle().seek()).toBeGreaterThan(0.1)
  const element = play.mock.contexts.at(-1) as HTMLAudioElement
  element.pause()
  const reached = element.currentTime
  await run(`Tovi.audioPlaySound('${id}')`)
  await expect.poll(() => element.paused).toBe(false)
  // The library rounds.
  expect(element.currentTime).toBeGreaterThan(reached - 0.001)
})

test.each([
  ['', [0.5, 2]],
  ['audioSetVolume(id, 150); Tovi.audioSetRate(id, 10)', [1, 0.5]],
  ['audioSetVolume(id, -5); Tovi.audioSetRate(id, 1000)', [0, 4]],
  [`audioChangeVolume(id, 'INCREASE', 10); Tovi.audioChangeRate(id, 'DECREASE', 50)`, [0.6, 1.5]],
  [`audioChangeVolume(id, 'INCREASE', 90); Tovi.audioChangeVolume(id, 'DECREASE', 20)`, [0.8, 2]],
  [`audioSetVolume(id, 30); Tovi.audioSetSoundFile(id, '铃.mp3')`, [0.3, 2]],
])('%s gives volume and rate %j, also before the sound has loaded', async (calls, expected) => {
  await run(`const id = '${id}'; Tovi.audioStopSound(id); ${calls && `Tovi.${calls}`}`)
  await expect.poll(numbers).toEqual(expected)
})

test('what is no number is refused with one warning', async () => {
  const log = watchLog()
  load.mockClear()
  await run(`Tovi.audioSetVolume('${id}', '50'); Tovi.audioChangeRate('${id}', 'INCREASE', NaN)`)
  const warning = { type: 'warning', message: '%{TOVI_player/soundBlockValueTypeError}' }
  expect(log).toMatchObject([warning, warning])
  expect(load).not.toHaveBeenCalled()
})

test('a widget is heard again after a stop of all sounds, and after a name that no sound has', async () => {
  await run(`Tovi.audioSetVolume('${id}', 30); Tovi.AudioPlayer.stop()`)
  await run(`Tovi.audioPlaySound('${id}')`)
  await expect.poll(() => handle().playing()).toBe(true)
  expect(numbers()).toEqual([0.3, 2])
  await run(`
    Tovi.audioSetSoundFile('${id}', '没有')
    for (const name of ['Play', 'Pause', 'Stop']) Tovi['audio' + name + 'Sound']('${id}')
    Tovi.audioSetSoundFile('${id}', 'S2')
    Tovi.audioPlaySound('${id}')`)
  await expect.poll(() => handle().playing()).toBe(true)
  expect(load.mock.lastCall![1]).toBe(bell.source)
  await run(`Tovi.audioPlaySound('nobody'); Tovi.audioSetSoundFile('nobody', 'S1')`)
})

test('a text is spoken to its end by the voice of a child', async () => {
  await run(`await Tovi.text2speechSpeakTextAndWait('SOUND_CHILD', '好')`)
  expect(handle().state()).toBe('unloaded')
  const [request] = await services.requests()
  expect(JSON.parse(request!.body)).toEqual({ tex: '好', ctp: 1, vol: 9, per: 4 })
})

test('a program never waits for a text that nobody hears to the end', async () => {
  const errors = vi.spyOn(console, 'error').mockImplementation(() => {})
  const speak = (text: string) =>
    run(`await Tovi.text2speechSpeakTextAndWait('SOUND_MAN', '${text}')`)
  await speak('')
  await services.fail(speechRoute, { status: 500 })
  await speak('出错')
  await services.fail('GET /speech/2.wav', { status: 404 })
  await speak('没有录音')
  expect(errors.mock.calls.map((texts) => texts.join(' '))).toEqual([
    expect.stringMatching(/^text to speech error .* 500 /),
    expect.stringMatching(/^sound load error .* 404/),
  ])

  load.mockClear()
  const stopped = speak('一段很长很长很长很长很长很长很长很长很长很长很长很长的话')
  await expect.poll(() => load.mock.calls.length).toBe(1)
  await run('Tovi.AudioPlayer.stop()')
  await stopped

  vi.useFakeTimers()
  await services.fail('GET /speech/4.wav', 'silence')
  load.mockClear()
  const silent = speak('没有回答')
  await expect.poll(() => load.mock.calls.length).toBe(1)
  await vi.advanceTimersByTimeAsync(20_000)
  await silent
  vi.useRealTimers()
})

test('a program doesn’t wait for a text that the browser holds back until the first touch', async () => {
  const { Howler } = await import('howler')
  vi.spyOn(Howler.ctx, 'resume').mockReturnValue(new Promise(() => {}))
  Object.assign(Howler, { state: 'suspended' })
  const speech = run(`await Tovi.text2speechSpeakTextAndWait('SOUND_MAN', '你好')`)
  await expect(speech).resolves.toBeUndefined()
  Object.assign(Howler, { state: 'running' })
})

test('of all texts that the browser holds back, the first touch lets one hear only the last', async () => {
  const { Howler } = await import('howler')
  let touch!: () => void
  vi.spyOn(Howler.ctx, 'resume').mockReturnValue(new Promise((resolve) => (touch = resolve)))
  Object.assign(Howler, { state: 'suspended' })
  const states = () => load.mock.results.slice(-3).map(({ value }) => (value as Howl).state())
  for (const text of ['还有三十秒', '还有二十秒', '还有十秒']) {
    await run(`await Tovi.text2speechSpeakText('SOUND_MAN', '${text}')`)
    await expect.poll(() => states().at(-1)).toBe('loaded')
  }
  await expect.poll(states).toEqual(['unloaded', 'unloaded', 'loaded'])
  touch()
  await expect.poll(() => handle().playing()).toBe(true)
})

test('after the line stood still one hears the latest text, and not all at once', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  await services.fail(speechRoute, { delayMs: 300 }, 2)
  load.mockClear()
  const late = run(`await Tovi.text2speechSpeakText('SOUND_MAN', '还有二十秒')`)
  vi.setSystemTime(Date.now() + 10_000)
  await run(`await Tovi.text2speechSpeakText('SOUND_MAN', '还有十秒')`)
  await late
  expect(load).toHaveBeenCalledOnce()
})

test('a signal that falls into a call is left out, and the next one is heard', async () => {
  const { Howler } = await import('howler')
  await run(`Tovi.audioPlaySound('${id}')`)
  await expect.poll(() => handle().playing()).toBe(true)
  await run(`Tovi.audioStopSound('${id}')`)

  const call = vi.spyOn(Howler.ctx, 'state', 'get').mockReturnValue('interrupted')
  const refusal = new DOMException('Cannot resume an interrupted AudioContext.')
  vi.spyOn(Howler.ctx, 'resume').mockRejectedValue(refusal)
  await run(`Tovi.audioPlaySound('${id}')`)
  call.mockRestore()
  await run(`Tovi.audioPlaySound('${id}')`)
  await expect.poll(() => handle().playing()).toBe(true)
})
