import type { Howl } from 'howler'
import { afterEach, beforeAll, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'

import { loadSoundLibrary } from '#stage/sound/soundLibrary.ts'
import { SoundModule, soundSettings } from '#stage/sound/soundModule.ts'

import { tone } from './tone.ts'

const { AudioPlayer, MidiPlayer } = SoundModule

beforeAll(async () => {
  await loadSoundLibrary()
  await userEvent.click(document.body)
})
afterEach(() => AudioPlayer.stop())

test('the keys go from A0 to C8', () => {
  const { notes } = MidiPlayer
  expect([notes.length, notes[0], notes[1], notes[3], notes[39], notes[48], notes[87]]).toEqual([
    ...[88, 'A0', 'Bb0', 'C1', 'C4', 'A4', 'C8'],
  ])
  expect([MidiPlayer.note_key_to_id('C4'), MidiPlayer.note_key_to_id('A#4')]).toEqual([39, -1])
  expect([MidiPlayer.beats_to_duration(4), MidiPlayer.beats_to_duration('4')]).toEqual([3, 0])
  expect(MidiPlayer.duration_to_beats(3)).toBe(4)
})

test('notes sound together, fade within their beats, and stop one by one', async () => {
  // What follows the # doesn't count: all keys sound alike.
  soundSettings.sample_base = `${tone(2)}#`
  const load = vi.spyOn(AudioPlayer, 'load')
  const id = MidiPlayer.play(39)
  MidiPlayer.play(39, 0.1)
  const [kept, fading] = load.mock.results.map(({ value }) => value as Howl)
  const faded = await new Promise<number>((resolve) => fading!.once('fade', resolve))
  expect([fading!.volume(faded), kept!.playing(), fading!.playing()]).toEqual([0.01, true, true])
  MidiPlayer.midi_stop(id)
  expect([kept!.playing(), fading!.playing()]).toEqual([false, true])
})
