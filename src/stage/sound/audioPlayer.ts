// The page's sounds by id. Those of the main store can be played again and again; those of the URL store
// are played from an address, as a rule once.
import type { Howl } from 'howler'

import { generateUuid } from '#base/ids.ts'

import { playInPage, stopPageAudio } from './pageAudio.ts'
import { getPlatformKind } from './platformKind.ts'
import { startPlayback, stopPlaybacks } from './playbacks.ts'
import { LibrarySound } from './soundLibrary.ts'
import { raiseSoundNotice } from './soundNotices.ts'

type Callback = (reason?: unknown) => void

interface SoundSetting {
  id: string
  volume: number
  playback_rate: number
}

const mainStore = new Map<string, Howl>()
const urlStore = new Map<string, Howl>()
const addresses = new WeakMap<Howl, string>()

export const isStillLoading = (id: string): boolean => urlStore.get(id)?.state() === 'loading'

let stopOthers: (() => Promise<void>) | undefined

/** For the measuring of volumes, which isn't loaded with this file, but ends with all sounds. */
export function stopWithAllAudio(stop: () => Promise<void>): void {
  stopOthers = stop
}

/** Volumes go from 0 to 1; a rate of 1 is the normal speed. */
export const AudioPlayer = {
  /** Doesn't wait for the file. Another sound under the same id plays on, out of reach. */
  load(id: string, address: string, is_url = false): Howl {
    if (!LibrarySound) throw new Error('the sound library is not loaded')
    const sound = new LibrarySound({
      // Without any address every method of the sound would throw.
      src: [address || 'data:,'],
      html5: getPlatformKind() === 'ios',
      format: ['mp3', 'wav'],
    })
    addresses.set(sound, address)
    ;(is_url ? urlStore : mainStore).set(id, sound)
    return sound
  },

  /** The id "url" stands for all sounds played from an address. On phones these can't be unloaded. */
  unload(id: string): void {
    if (!id) return console.warn('Sound id no found')
    const isPhone = getPlatformKind() !== 'pc'
    if (id === 'url') {
      if (isPhone) return
      for (const sound of urlStore.values()) unload(sound)
      urlStore.clear()
      return
    }
    const sound = mainStore.get(id) ?? (isPhone ? undefined : urlStore.get(id))
    if (!sound) return warnOfMissing(id)
    unload(sound)
    mainStore.delete(id)
    if (!isPhone) urlStore.delete(id)
  },

  play(id: string, on_end?: Callback, on_error?: Callback, on_stop?: Callback): void {
    const platform = getPlatformKind()
    if (platform === 'ios') console.log('play')
    const sound = find(id)
    if (!sound) return
    const address = addresses.get(sound) ?? ''
    const isLoaded = sound.state() === 'loaded'
    if (!isLoaded) console.warn(`sound ${id} is not loaded yet`)

    if (platform === 'pc') {
      // Who waits for the end of a sound that may never come goes on at once, and only once.
      if (!isLoaded) on_end?.()
      startPlayback(sound, {
        ended: isLoaded ? on_end : undefined,
        failed: reportsFailure(on_error),
        stopped: on_stop,
      })
      return
    }
    const playOtherwise = (stopped?: Callback) =>
      platform === 'android'
        ? playInPage(address, on_end, on_error, stopped)
        : AudioPlayer.play_url(address, on_end, on_error, undefined, on_stop)
    if (!isLoaded) return playOtherwise(on_stop)
    startPlayback(sound, {
      ended: on_end,
      failed(reason) {
        reportsFailure(on_error)(reason)
        playOtherwise()
      },
      stopped: on_stop,
    })
  },

  /** Plays the address once. */
  play_url(
    address: string,
    on_end?: Callback,
    on_error?: Callback,
    id?: string,
    on_stop?: Callback,
    on_held?: Callback,
  ): void {
    const key = id || generateUuid()
    const sound = AudioPlayer.load(key, address, true)
    const ended = () => {
      if (getPlatformKind() !== 'pc') {
        on_end?.()
        sound.unload()
        return
      }
      sound.unload()
      for (const store of [mainStore, urlStore]) {
        // The id may have gone on to another sound.
        if (store.get(key) === sound) store.delete(key)
      }
      on_end?.()
    }
    startPlayback(sound, {
      ended,
      failed: reportsFailure(on_error),
      stopped: on_stop,
      held: on_held,
    })
  },

  /** Without an id it stops all sounds. */
  stop(id?: string): void {
    if (!id) {
      for (const sound of mainStore.values()) stopPlaybacks(sound)
      for (const sound of urlStore.values()) unload(sound)
      stopPageAudio()
      return
    }
    const sound = urlStore.get(id)
    if (sound) return unload(sound)
    const kept = find(id)
    if (kept) stopPlaybacks(kept)
  },

  /** Without an id, or with "url", it gives the first sound that plays. */
  is_playing(id?: string): Howl | boolean | undefined {
    if (!id) return findPlaying(mainStore)
    if (id === 'url') return getPlatformKind() === 'pc' ? findPlaying(urlStore) : undefined
    return find(id)?.playing()
  },

  set_rate: (id: string, rate: number): void => void find(id)?.rate(rate),

  set_volume: (id: string, volume: number): void => void find(id)?.volume(volume),

  stop_all_audio(): void {
    AudioPlayer.stop()
    stopOthers?.().catch((error: unknown) => console.error(error))
  },

  reset_sound(settings: readonly SoundSetting[] | Record<string, SoundSetting>): void {
    for (const { id, volume, playback_rate } of Object.values(settings)) {
      AudioPlayer.set_volume(id, volume)
      AudioPlayer.set_rate(id, playback_rate)
    }
  },

  get_volume: (id: string): number | undefined => mainStore.get(id)?.volume(),

  get_rate: (id: string): number | undefined => mainStore.get(id)?.rate(),

  get_howl: (id: string): Howl | undefined => mainStore.get(id),

  check_sound: (id: string): boolean => mainStore.has(id),
}

const warnOfMissing = (id: string) => console.warn(`there is no sound ${id}`)

function find(id: string): Howl | undefined {
  const sound = mainStore.get(id)
  if (!sound) warnOfMissing(id)
  return sound
}

const findPlaying = (store: Map<string, Howl>) =>
  [...store.values()].find((sound) => sound.playing())

function unload(sound: Howl): void {
  stopPlaybacks(sound)
  sound.unload()
}

/** The media element's code for a network failure. */
const NETWORK_FAILURE = 2

const reportsFailure = (on_error?: Callback) => (reason?: unknown) => {
  console.error('sound load error', reason)
  if (reason === NETWORK_FAILURE) raiseSoundNotice('notice', 'sound_player/block_no_network')
  on_error?.(reason)
}
