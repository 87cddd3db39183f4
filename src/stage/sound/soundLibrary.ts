import type { Howl } from 'howler'

import { getPlatformKind } from './platformKind.ts'

export let LibrarySound: typeof Howl | undefined

/** Wait for it before any sound is loaded. */
export async function loadSoundLibrary(): Promise<void> {
  if (!LibrarySound) takeSoundLibrary((await import('howler')).Howl)
}

/** For programs that can't wait. */
export function takeSoundLibrary(Sound: typeof Howl): void {
  if (LibrarySound) return
  LibrarySound = Sound
  // iPhones play only what a touch has allowed. The library asks for that from its first sound on.
  if (getPlatformKind() === 'ios') new Sound({ src: ['data:,'], html5: true })
}
