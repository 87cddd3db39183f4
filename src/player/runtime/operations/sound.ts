// Sounds of audio widgets, and texts that the phone speaks. Volume and rate are in percent.
import { WidgetValidator } from '#player/core/widgetValidator.ts'

import {
  getAudioSound,
  limitAudioValue,
  type AudioSound,
  type SoundNumber,
} from '../audioSounds.ts'
import { speak } from '../textToSpeech.ts'

export { AudioPlayer } from '#stage/sound/audioPlayer.ts'

/** A sound that plays already plays on. */
export function audioPlaySound(widgetId: string): void {
  const sound = getAudioSound(widgetId)
  if (!sound || sound.handle.playing()) return
  if (sound.handle.state() === 'loaded') sound.handle.play()
  else sound.isAwaited = true
}

export const audioStopSound = (widgetId: string): void => halt(widgetId, 'stop')

/** The next play goes on from here. */
export const audioPauseSound = (widgetId: string): void => halt(widgetId, 'pause')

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

function halt(widgetId: string, action: 'stop' | 'pause'): void {
  const sound = getAudioSound(widgetId)
  if (!sound) return
  sound.isAwaited = false
  sound.handle[action]()
}

function setter(kind: SoundNumber) {
  return (widgetId: string, percent: unknown): void => {
    if (!checkNumber(percent)) return
    const sound = getAudioSound(widgetId)
    if (sound) apply(sound, kind, percent)
  }
}

function changer(kind: SoundNumber) {
  return (widgetId: string, direction: string, amount: unknown): void => {
    if (!checkNumber(amount)) return
    const sound = getAudioSound(widgetId)
    if (!sound) return
    const now = sound[kind] * 100
    if (direction === 'INCREASE') apply(sound, kind, now + amount)
    if (direction === 'DECREASE') apply(sound, kind, now - amount)
  }
}

function apply(sound: AudioSound, kind: SoundNumber, percent: number): void {
  sound[kind] = limitAudioValue(percent, kind)
  sound.handle[kind](sound[kind])
}

const checkNumber = (value: unknown): value is number =>
  // The browser refuses to play at the speed "not a number".
  WidgetValidator.condition(typeof value === 'number' && !Number.isNaN(value), {
    messageId: 'soundBlockValueTypeError',
  })
