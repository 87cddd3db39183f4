import type { Howl, Howler } from 'howler'

import { isChromium } from '#base/platform.ts'

import { getPlatformKind } from './platformKind.ts'

interface SoundLibrary {
  Howl: typeof Howl
  Howler: typeof Howler
}

export let LibrarySound: typeof Howl | undefined
let settings: typeof Howler | undefined

/** A call has the loudspeaker. In Chromium the library never hears of its end: what should play now would wait for good. */
export const isInterrupted = (): boolean => isChromium() && settings?.ctx?.state === 'interrupted'

/** Wait for it before any sound is loaded. */
export async function loadSoundLibrary(): Promise<void> {
  if (!LibrarySound) takeSoundLibrary(await import('howler'))
}

/** For programs that can't wait. */
export function takeSoundLibrary(library: SoundLibrary): void {
  if (LibrarySound) return
  const { Howl: Sound } = library
  LibrarySound = Sound
  settings = library.Howler
  if (getPlatformKind() !== 'ios') return
  // iPhones play only what a touch has allowed. The library asks for that from its first sound on, and for ten
  // sounds: with more of them in a work, the others would keep silent.
  settings.html5PoolSize = 100
  new Sound({ src: ['data:,'], html5: true })
}
