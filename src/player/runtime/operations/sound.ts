// Sounds of audio widgets, and texts that the phone speaks. Volume and rate are in percent.
import { WidgetValidator } from '#player/core/widgetValidator.ts'

import {
  directSound,
  getAudioSound,
  type AudioSound,
  type SoundNumber,
  tuneSound,
} from '../audioSounds.ts'
import { speak } from '../textToSpeech.ts'

export { AudioPlayer } from '#stage/sound/audioPlayer.ts'

export const audioPlaySound = (widgetId: string): void => direct(widgetId, 'play')

export const audioStopSound = (widgetId: string): void => direct(widgetId, 'stop')

/** The next play goes on from here. */
export const audioPauseSound = (widgetId: string): void => direct(widgetId, 'pause')

export function audioSetSoundFile(widgetId: string, reference: unknown): void {
  getAudioSound(widgetId, reference)
}

export const audioSetVolume = setter('volume')
export const audioSetRate = setter('rate')
export const audioChangeVolume = changer('volume')
export const audioChangeRate = changer('rate')

/** Goes on as soon as the recording has been asked for. */
export const text2speechSpeakText = (voice: string, text: unknown): Promise<void> =>
  speak(voice, text)

export const text2speechSpeakTextAndWait = (voice: string, text: unknown): Promise<void> =>
  new Promise((resolve) => void speak(voice, text, resolve))

function direct(widgetId: string, wanted: AudioSound['wanted']): void {
  const sound = getAudioSound(widgetId)
  if (sound) directSound(sound, wanted)
}

function setter(kind: SoundNumber) {
  return (widgetId: string, percent: unknown): void => {
    if (!checkNumber(percent)) return
    const sound = getAudioSound(widgetId)
    if (sound) tuneSound(sound, kind, percent)
  }
}

function changer(kind: SoundNumber) {
  return (widgetId: string, direction: string, amount: unknown): void => {
    if (!checkNumber(amount)) return
    const sound = getAudioSound(widgetId)
    if (!sound) return
    const now = sound[kind] * 100
    if (direction === 'INCREASE') tuneSound(sound, kind, now + amount)
    if (direction === 'DECREASE') tuneSound(sound, kind, now - amount)
  }
}

const checkNumber = (value: unknown): value is number =>
  // The browser refuses to play at the speed "not a number".
  WidgetValidator.condition(typeof value === 'number' && !Number.isNaN(value), {
    messageId: 'soundBlockValueTypeError',
  })
