import { loadSoundLibrary } from '#stage/sound/soundLibrary.ts'
import { SoundModule, SoundRecorder, soundSettings } from '#stage/sound/soundModule.ts'

import { tone } from '../sound/tone.ts'
import type { Example } from './examples.ts'
import { cast, face, listen, openScene } from './pictures.ts'

const { AudioPlayer, MidiPlayer, start_volume_measuring, stop_volume_measuring } = SoundModule

export const sounds: Example = {
  title:
    'Click the red face to hear a note that fades, the green one to let it grow with the noise around you, the blue one to record yourself, and once more to hear it.',
  async play(stage) {
    openScene(stage)
    await loadSoundLibrary()
    // What follows the # doesn't count: all keys sound alike.
    soundSettings.sample_base = `${tone(2)}#`
    await cast(stage, 'NOTE', face('#f07060'), [-100, 0])
    const ear = await cast(stage, 'EAR', face('#60c080'), [0, 0])
    const tape = await cast(stage, 'TAPE', face('#6090f0'), [100, 0])

    let isListening = false
    const recorder = new SoundRecorder({
      on_stop(audio) {
        tape.set_alpha(1)
        AudioPlayer.play_url(URL.createObjectURL(audio))
      },
      sample_rate: 22050,
    })
    const actions: Record<string, () => unknown> = {
      NOTE: () => MidiPlayer.play(48, 2),
      EAR() {
        isListening = !isListening
        if (!isListening) return stop_volume_measuring()
        return start_volume_measuring((volume) => ear.set_scale(1 + volume / 50))
      },
      TAPE() {
        if (recorder.is_recording()) return recorder.stop_recording()
        tape.set_alpha(0.5)
        return recorder.start_recording()
      },
    }
    stage.data.get_internal_scene('SCENE')!.add_listener('destroy', () => {
      recorder.on_stop = undefined
      recorder.remove_recorder()
      AudioPlayer.stop_all_audio()
    })
    listen(stage, 'actor:click', ({ target_id }: { target_id: string }) => actions[target_id]?.())
  },
}
