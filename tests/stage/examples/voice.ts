import { allMakers } from '#stage/components/allMakers.ts'
import { VoiceType } from '#stage/stageTypes.ts'

import type { Example } from './examples.ts'
import { iconSheet } from './iconSheet.ts'
import { cast, face, listen, openScene } from './pictures.ts'

export const VOICE_OPTIONS = {
  texture_name: {
    close_btn: 'close.png',
    recorder_btn: 'recorder.png',
    terminate_btn: 'terminate.png',
    recognize_btn: 'recognize.png',
    play_btn: 'play.png',
    stop_btn: 'stop.png',
    loading_icon: 'loading.png',
  },
  text_record: {
    start_recording: 'Press to record',
    recording: 'Recording ...',
    recorder_confirm: 'Keep',
    recorder_cancel: 'Again',
    start_speaking: '点击说话',
    recognizing: 'Listening closely ...',
    recognition_failure: 'What was that?',
    recognition_confirm: 'Yes',
    recognition_cancel: 'No',
    countdown_prefix: '',
    countdown_suffix: ' s left',
  },
  countdown_opt: { max_duration: 10, thresholds: 5 },
}

/** What follows each button, without a microphone. */
const NEXT_STATES: Record<VoiceType, Record<string, string>> = {
  [VoiceType.RECORDING]: {
    recorder_btn: 'recording',
    terminate_btn: 'done',
    play_btn: 'playing',
    stop_btn: 'done',
    cancel_btn: 'init',
  },
  [VoiceType.RECOGNITION]: {
    recorder_btn: 'recording',
    terminate_btn: 'recognizing',
    recognize_btn: 'success',
    cancel_btn: 'failure',
  },
}

export const voice: Example = {
  title:
    'Press the round button to go through a recording. Close the dialog, and the faces open it: red to record, blue to be understood.',
  size: [440, 480],
  renderers: ['webgl', 'canvas'],
  makers: allMakers,
  events: ['voice_dialog_btn:click', 'voice_dialog:recorder_time_up'],
  async play(stage) {
    stage.set_background_color(0x90c0a0)
    openScene(stage)
    await cast(stage, 'RECORD', face('#f07060'), [-70, 150])
    await cast(stage, 'SPEAK', face('#6090f0'), [70, 150])
    stage.components.init({ voice_dialog: { url: iconSheet(), ...VOICE_OPTIONS } })
    const dialog = stage.components.get_voice_dialog()!
    let kind: VoiceType = VoiceType.RECORDING
    dialog.show(kind)
    listen(stage, 'actor:click', ({ target_id }: { target_id: string }) => {
      kind = target_id === 'RECORD' ? VoiceType.RECORDING : VoiceType.RECOGNITION
      dialog.show(kind)
    })
    listen(stage, 'voice_dialog:recorder_time_up', () => dialog.set_state('done'))
    listen(stage, 'voice_dialog_btn:click', ({ type }: { type: string }) => {
      const state = NEXT_STATES[kind][type]
      if (!state) return dialog.hide()
      dialog.set_state(state)
      if (state === 'done') dialog.set_voice_record_duration(75)
      if (state === 'success') dialog.set_content('我想去看海，还有山和森林。'.repeat(6))
    })
  },
}
