import type { Howl, Howler } from 'howler'

import { getPlatformKind } from './platformKind.ts'

interface SoundLibrary {
  Howl: typeof Howl
  Howler: typeof Howler
}

export let LibrarySound: typeof Howl | undefined

/** Wait for it before any sound is loaded. */
export async function loadSoundLibrary(): Promise<void> {
  if (!LibrarySound) takeSoundLibrary(await import('howler'))
}

/** For programs that can't wait. */
export function takeSoundLibrary({ Howl: Sound, Howler: settings }: SoundLibrary): void {
  if (LibrarySound) return
  LibrarySound = Sound
  if (getPlatformKind() !== 'ios') return
  // iPhones play only what a touch has allowed. The library asks for that from its first sound on, and for ten
  // sounds: with more of them in a work, the others would keep silent.
  settings.html5PoolSize = 100
  new Sound({ src: ['data:,'], html5: true })
}
