// Each audio widget has one sound of its own, for as long as the page lives.
import type { Howl } from 'howler'

import { clampNumber } from '#base/numbers.ts'
import { getStore } from '#player/core/store.ts'
import { AudioPlayer } from '#stage/sound/audioPlayer.ts'
import { isInterrupted } from '#stage/sound/soundLibrary.ts'
import { getFileUrl, type SoundFileRecord } from '#work/records.ts'

import { getWidgetRecord } from './widgetAccess.ts'

/** In percent, as programs give them. */
const LIMITS = {
  volume: { min: 0, max: 100 },
  rate: { min: 50, max: 400 },
}

export type SoundNumber = keyof typeof LIMITS

export interface AudioSound {
  address: string
  handle: Howl
  // From 0 to 1, and 1 for normal speed. While the sound is busy the handle itself tells old numbers.
  volume: number
  rate: number
  /** What the program asked for last. */
  wanted: 'play' | 'pause' | 'stop'
  /** The sound loads or starts: the library forgets what it is told meanwhile. */
  isBusy: boolean
}

const audioSoundCache = new Map<string, AudioSound>()

/** Nothing for a widget without a sound. A new sound keeps volume and rate of the one before. */
export function getAudioSound(widgetId: string, reference?: unknown): AudioSound | undefined {
  const cached = audioSoundCache.get(widgetId)
  if (cached) {
    const isUnloaded = cached.handle.state() === 'unloaded'
    if (!reference && !isUnloaded) return cached
    cached.handle.unload()
    const newFile = reference ? findSoundFile(reference) : undefined
    const address = reference ? newFile && getFileUrl(newFile) : cached.address
    return loadSound(widgetId, address, cached)
  }
  const attributes = getWidgetRecord(widgetId)?.attributes
  const file = attributes && findSoundFile(reference || attributes.fileId)
  if (!file) return undefined
  const { audioVolume, audioRate } = attributes
  return loadSound(widgetId, getFileUrl(file), {
    volume: typeof audioVolume === 'number' ? limitAudioValue(audioVolume, 'volume') : 1,
    rate: typeof audioRate === 'number' ? limitAudioValue(audioRate, 'rate') : 1,
  })
}

/** A sound that plays already plays on. */
export function directSound(sound: AudioSound, wanted: AudioSound['wanted']): void {
  const { handle, isBusy } = sound
  sound.wanted = wanted
  if (isBusy) return
  if (wanted !== 'play') return void handle[wanted]()
  if (handle.playing()) {
    if (!isPausedByPhone(handle)) return
    // The library goes on only when it knows of the pause.
    handle.pause()
  }
  if (isInterrupted()) return
  sound.isBusy = true
  handle.play()
}

/** For a call, or since headphones were pulled out. Only iPhones play sounds by elements. */
function isPausedByPhone(handle: Howl): boolean {
  const { _sounds: playbacks } = handle as unknown as {
    _sounds: { _node: AudioNode | HTMLAudioElement }[]
  }
  // The library also marks the nodes of its other sounds as paused, and never takes that back.
  return playbacks.some(
    ({ _node: node }) => node instanceof HTMLMediaElement && node.paused && !node.ended,
  )
}

export function tuneSound(sound: AudioSound, kind: SoundNumber, percent: number): void {
  sound[kind] = limitAudioValue(percent, kind)
  if (!sound.isBusy) sound.handle[kind](sound[kind])
}

const limitAudioValue = (percent: number, kind: SoundNumber): number =>
  clampNumber(percent, LIMITS[kind].min, LIMITS[kind].max) / 100

/** The reference is an id, or a name with or without ".mp3"; of several with that name the last. */
function findSoundFile(reference: unknown): SoundFileRecord | undefined {
  const { soundFileMap } = getStore().getState()
  return (
    soundFileMap.get(reference as string) ??
    [...soundFileMap.values()]
      .reverse()
      .find(({ name }) => name === reference || `${name}.mp3` === reference)
  )
}

function loadSound(
  widgetId: string,
  address = '',
  { volume, rate }: Pick<AudioSound, SoundNumber>,
): AudioSound {
  const handle = AudioPlayer.load(widgetId, address, true)
  const sound: AudioSound = { address, handle, volume, rate, wanted: 'stop', isBusy: true }
  audioSoundCache.set(widgetId, sound)
  handle.once('load', () => {
    sound.isBusy = false
    handle.volume(sound.volume)
    handle.rate(sound.rate)
    if (sound.wanted === 'play') directSound(sound, 'play')
  })
  handle.on('play', () => {
    sound.isBusy = false
    if (!handle.playing()) return
    if (handle.volume() !== sound.volume) handle.volume(sound.volume)
    if (handle.rate() !== sound.rate) handle.rate(sound.rate)
    if (sound.wanted !== 'play') handle[sound.wanted]()
  })
  // In place of a start: the browser refuses it, or the sound was paused at its very end.
  for (const event of ['playerror', 'end']) {
    handle.on(event, () => {
      // The end of one playback may be told after the start of the next.
      if (!handle.playing()) sound.isBusy = false
    })
  }
  handle.once('loaderror', (_, reason) => {
    if (handle.state() === 'unloaded') return
    console.error('sound load error', address, reason)
    // The next use tries again: the network may be back.
    handle.unload()
  })
  return sound
}
