// What other programs use of the stage's sounds. Their first call plays at once, so the library comes along.
import { Howl, Howler } from 'howler'

import { AudioPlayer } from './audioPlayer.ts'
import { MidiPlayer } from './midiPlayer.ts'
import { takeSoundLibrary } from './soundLibrary.ts'
import { start_volume_measuring, stop_volume_measuring } from './volumeMeasuring.ts'

export { onSoundNotice } from './soundNotices.ts'
export { SoundRecorder } from './soundRecorder.ts'
export { soundSettings } from './soundSettings.ts'

takeSoundLibrary({ Howl, Howler })

export const SoundModule = {
  AudioPlayer,
  MidiPlayer,
  start_volume_measuring,
  stop_volume_measuring,
}
