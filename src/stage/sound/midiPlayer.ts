// Plays recorded notes of a piano, one sound a key.
import { AudioPlayer } from './audioPlayer.ts'
import { startPlayback } from './playbacks.ts'
import { soundSettings } from './soundSettings.ts'

const KEYS = ['C', 'Db', 'D', 'Eb', 'E', 'F', 'Gb', 'G', 'Ab', 'A', 'Bb', 'B']
const KEY_COUNT = 88
/** A piano begins with the A below the first C. */
const FIRST_KEY = KEYS.indexOf('A')

const BEATS_PER_MINUTE = 80
const SHORTEST_FADE_MS = 200
const FADED_VOLUME = 0.01

const notes = Array.from({ length: KEY_COUNT }, (_, index) => {
  const step = FIRST_KEY + index
  return `${KEYS[step % KEYS.length]}${Math.floor(step / KEYS.length)}`
})

let playedNotes = 0

export const MidiPlayer = {
  /** From "A0" up to "C8". */
  notes,

  instruments: ['piano'],

  /** With beats the note fades out over that time. Gives the id that stops it. */
  play(note: number, beats?: number): string {
    const id = `midi${(playedNotes += 1)}`
    const sound = AudioPlayer.load(
      id,
      `${soundSettings.sample_base}/${notes[note] ?? ''}.mp3`,
      true,
    )
    if (beats) {
      const duration = Math.max(SHORTEST_FADE_MS, MidiPlayer.beats_to_duration(beats) * 1000)
      sound.once('play', (playback) => sound.fade(1, FADED_VOLUME, duration, playback))
    }
    startPlayback(sound, {
      failed(reason) {
        if (soundSettings.development) console.error('sound load error', reason)
      },
    })
    return id
  },

  midi_stop: (id: string): void => AudioPlayer.stop(id),

  /** In seconds. */
  beats_to_duration: (beats: unknown): number =>
    typeof beats === 'number' ? (60 * beats) / BEATS_PER_MINUTE : 0,

  duration_to_beats: (seconds: number): number => (seconds / 60) * BEATS_PER_MINUTE,

  note_id_to_key: (note: number): string | undefined => notes[note],

  note_key_to_id: (key: string): number => notes.indexOf(key),

  /** There is only the piano. */
  set_instrument_by_id(_id: string): void {},
}
