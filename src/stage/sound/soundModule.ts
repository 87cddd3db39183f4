// What other programs use of the stage's sounds.
import { AudioPlayer } from './audioPlayer.ts'
import { MidiPlayer } from './midiPlayer.ts'
import { start_volume_measuring, stop_volume_measuring } from './volumeMeasuring.ts'

export { onSoundNotice } from './soundNotices.ts'
export { SoundRecorder } from './soundRecorder.ts'
export { soundSettings } from './soundSettings.ts'

export const SoundModule = {
  AudioPlayer,
  MidiPlayer,
  start_volume_measuring,
  stop_volume_measuring,
}
