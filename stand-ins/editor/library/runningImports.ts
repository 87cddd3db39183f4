// Large photos take their time: the page tells that they are on their way.
import { useSyncExternalStore } from 'react'

import type { LibraryKind } from './libraryKinds.ts'

/** What runs twice stands here twice. */
let running: readonly LibraryKind[] = []
const listeners = new Set<() => void>()

function setRunning(kinds: readonly LibraryKind[]): void {
  running = kinds
  for (const listen of listeners) listen()
}

export const addFiles = (kind: LibraryKind, files: readonly File[]): void =>
  followImport(kind, kind.add(files))

export function followImport(kind: LibraryKind, adding: Promise<unknown>): void {
  setRunning([...running, kind])
  const end = () => {
    const place = running.indexOf(kind)
    setRunning(running.filter((_, index) => index !== place))
  }
  void adding.catch(console.error).finally(end)
}

function subscribe(listen: () => void): () => void {
  listeners.add(listen)
  return () => void listeners.delete(listen)
}

/** True while files of this kind come into the work. */
export const useIsAdding = (kind: LibraryKind): boolean =>
  useSyncExternalStore(subscribe, () => running.includes(kind))
