/*
 * Maps each state name of the voice dialog to a look and paints it: icon, text, side buttons and
 * at most one panel. Every change of state first stops what the former one left running, then
 * fills the dialog from the LOOKS table and ends with a single render. The view keeps no state
 * name itself, so callers pass it in. What it holds is the timer of the recording look, which must
 * be cleared before another look is painted.
 */
import { VoiceType } from '#stage/stageTypes.ts'

import type { CentralIcon, VoiceDialog } from './voiceDialog.ts'

/** All that the dialog writes. */
export interface VoiceTextRecord {
  start_recording: string
  recording: string
  recorder_confirm: string
  recorder_cancel: string
  start_speaking: string
  recognizing: string
  recognition_failure: string
  recognition_confirm: string
  recognition_cancel: string
  countdown_prefix: string
  countdown_suffix: string
}

/** How the dialog looks in one of its states. */
interface Look {
  icon: CentralIcon
  /** What it writes, unless its owner does. */
  text?: keyof VoiceTextRecord
  has_own_text?: boolean
  has_side_buttons?: boolean
  panel?: 'recorder' | 'player' | 'running player' | 'loading'
}

const RECORDING: Look = { icon: 'terminate_btn', text: 'recording', panel: 'recorder' }

/**
 * Keyed by the state names that callers pass as plain strings. Each kind must have init, because
 * mount() paints it unchecked; any other name may be missing, and then nothing is painted.
 */
const LOOKS: Record<VoiceType, Partial<Record<string, Look>> & { init: Look }> = {
  [VoiceType.RECORDING]: {
    init: { icon: 'recorder_btn', text: 'start_recording' },
    recording: RECORDING,
    done: { icon: 'play_btn', has_side_buttons: true, panel: 'player' },
    playing: { icon: 'stop_btn', has_side_buttons: true, panel: 'running player' },
  },
  [VoiceType.RECOGNITION]: {
    init: { icon: 'recorder_btn', text: 'start_speaking' },
    recording: RECORDING,
    recognizing: { icon: 'recognize_btn', text: 'recognizing', panel: 'loading' },
    success: { icon: 'recorder_btn', has_own_text: true, has_side_buttons: true },
    failure: { icon: 'recorder_btn', text: 'recognition_failure' },
  },
}

/** The text "recording" gives way to the time. */
const COUNTER_DELAY_MS = 1000

/** One kind of voice input in the dialog. */
export class VoiceDialogView {
  readonly type: VoiceType
  readonly #dialog: VoiceDialog
  #timer: ReturnType<typeof setTimeout> | undefined

  constructor(dialog: VoiceDialog, type: VoiceType) {
    this.#dialog = dialog
    this.type = type
  }

  mount(): void {
    this.dismount()
    this.#paint(LOOKS[this.type].init)
  }

  /** Stops all that moves. */
  dismount(): void {
    // A timer still pending from a recording would hide the text of the next state and start the
    // counter there.
    clearTimeout(this.#timer)
    this.#dialog.recorder_panel.stop()
    this.#dialog.player_panel.stop()
    this.#dialog.player_panel.container.visible = false
    this.#dialog.set_loading(false)
  }

  /**
   * An unknown state stops the running parts but leaves icon, text and buttons as they were.
   */
  set_state(state: string): void {
    this.dismount()
    const look = LOOKS[this.type][state]
    if (look) this.#paint(look)
  }

  /** After a change of the texts. */
  update_texts(state: string): void {
    // A look with its own text has none here, so what the owner wrote stays; the side buttons are
    // renamed all the same.
    const text = LOOKS[this.type][state]?.text
    if (text) this.#dialog.write(this.#dialog.get_text_record()[text])
    this.#nameSideButtons()
  }

  #paint({ icon, text, has_own_text = false, has_side_buttons = false, panel }: Look): void {
    const dialog = this.#dialog
    const { content, recorder_panel, player_panel } = dialog
    dialog.show_icon(icon)
    content.visible = text !== undefined || has_own_text
    // In the success state the write is skipped, as it would wipe the owner's text.
    if (!has_own_text) dialog.write(text ? dialog.get_text_record()[text] : '')
    this.#nameSideButtons()
    dialog.confirm_button.visible = has_side_buttons
    dialog.cancel_button.visible = has_side_buttons
    recorder_panel.container.visible = panel === 'recorder'
    player_panel.container.visible = panel === 'player' || panel === 'running player'
    dialog.set_loading(panel === 'loading')
    if (panel === 'running player') player_panel.start()
    if (panel === 'recorder') {
      // Stopping the counter left "00:00" in it, which would otherwise stand there during the
      // first second.
      recorder_panel.counter.text.text = ''
      recorder_panel.bar.start()
      // The counter starts at 1, since a second has passed by then. The bars have been moving from
      // the outset.
      this.#timer = setTimeout(() => {
        content.visible = false
        recorder_panel.start_counter()
      }, COUNTER_DELAY_MS)
    }
    dialog.app.render()
  }

  /**
   * Both kinds share the two buttons, so the labels are set at each paint, and place() runs once
   * both are new.
   */
  #nameSideButtons(): void {
    const texts = this.#dialog.get_text_record()
    const isRecording = this.type === VoiceType.RECORDING
    const { confirm_button, cancel_button } = this.#dialog
    confirm_button.text = isRecording ? texts.recorder_confirm : texts.recognition_confirm
    cancel_button.text = isRecording ? texts.recorder_cancel : texts.recognition_cancel
    this.#dialog.place()
  }
}
