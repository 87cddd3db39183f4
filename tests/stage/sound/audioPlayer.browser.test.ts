import { afterEach, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'

import { delay } from '#base/timing.ts'
import { AudioPlayer } from '#stage/sound/audioPlayer.ts'
import { loadSoundLibrary } from '#stage/sound/soundLibrary.ts'

import { tone } from './tone.ts'

const BROKEN = 'data:audio/wav;base64,AAAA'

beforeAll(async () => {
  await loadSoundLibrary()
  // Browsers let no page sound before the user has touched it.
  await userEvent.click(document.body)
})

let heard: string[]
/** A sound that ends late isn't told to the next test. */
function hear(event: string) {
  const heardHere = heard
  return () => void heardHere.push(event)
}

beforeEach(() => {
  heard = []
  for (const method of ['log', 'warn', 'error'] as const) {
    vi.spyOn(console, method).mockImplementation(() => {})
  }
})
afterEach(() => {
  AudioPlayer.stop()
  vi.restoreAllMocks()
})

describe.each([
  ['a computer', 'Windows NT 10.0'],
  ['an Android phone', 'Linux; Android 13'],
  ['an iPhone', 'iPhone; CPU iPhone OS 16_0'],
])('on %s', (_, system) => {
  beforeEach(() => void vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(system))

  const playAddress = (address: string, id?: string) =>
    AudioPlayer.play_url(address, hear('end'), hear('error'), id, hear('stop'))
  const play = () => AudioPlayer.play('A', hear('end'), hear('error'), hear('stop'))

  test('an address plays to its end, each time', async () => {
    const address = tone(0.1)
    playAddress(address)
    await expect.poll(() => heard).toEqual(['end'])
    playAddress(address)
    await expect.poll(() => heard).toEqual(['end', 'end'])
  })

  test.each([BROKEN, ''])('the file %j is reported, and once', async (address) => {
    playAddress(address)
    await expect.poll(() => heard).toEqual(['error'])
    await delay(100)
    expect(heard).toEqual(['error'])
  })

  test('an empty sound is over at once', async () => {
    playAddress(tone(0))
    await expect.poll(() => heard).toHaveLength(1)
  })

  test('a stop ends a sound that still loads, and one that plays', async () => {
    const address = tone(9)
    playAddress(address, 'B')
    AudioPlayer.stop('B')
    await expect.poll(() => heard).toEqual(['stop'])
    playAddress(address, 'B')
    await delay(200)
    AudioPlayer.stop()
    await delay(100)
    expect(heard).toEqual(['stop', 'stop'])
  })

  test('a stop tells only the playbacks that run', async () => {
    const sound = AudioPlayer.load('A', tone(0.5))
    await expect.poll(() => sound.state()).toBe('loaded')
    play()
    await expect.poll(() => heard).toEqual(['end'])
    play()
    await expect.poll(() => AudioPlayer.is_playing('A')).toBe(true)
    AudioPlayer.stop('A')
    await delay(100)
    expect(heard).toEqual(['end', 'stop'])
  })

  test('a sound that still loads is heard once, to its end', async () => {
    AudioPlayer.load('A', tone(0.2))
    play()
    await expect.poll(() => heard).toEqual(['end'])
    await delay(400)
    expect(heard).toEqual(['end'])
    expect(document.querySelector('audio')).toBeNull()
  })

  test('a stop without an id reaches a sound that still loads', async () => {
    AudioPlayer.load('A', tone(9))
    play()
    AudioPlayer.stop()
    await expect.poll(() => heard.at(-1)).toBe('stop')
    await delay(100)
    expect(heard.filter((event) => event === 'stop')).toHaveLength(1)
  })
})

test('a sound played from an address is forgotten at its end', async () => {
  AudioPlayer.play_url(tone(0.1), hear('end'), undefined, 'U')
  await expect.poll(() => heard).toEqual(['end'])
  AudioPlayer.unload('U')
  expect(console.warn).toHaveBeenCalledExactlyOnceWith('there is no sound U')
})

test('nothing throws for an id that nobody has', () => {
  AudioPlayer.unload('')
  for (const operation of ['unload', 'play', 'stop', 'is_playing'] as const) {
    AudioPlayer[operation]('nobody')
  }
  AudioPlayer.reset_sound([{ id: 'nobody', volume: 1, playback_rate: 1 }])
  expect(console.warn).toHaveBeenCalledTimes(7)
})
