// The colours used last, shared by all palettes for the page's life.
import { useSyncExternalStore } from 'react'

const GREATEST_LENGTH = 9

let paletteHistory: readonly string[] = []
let lastPickedColor: string | undefined
const watchers = new Set<() => void>()

export const usePaletteHistory = (): readonly string[] =>
  useSyncExternalStore(watch, () => paletteHistory)

/** So that the first palette has something to show. */
export function beginPaletteHistory(color: string): void {
  if (paletteHistory.length === 0) setHistory([color])
}

export function notePickedColor(color: string): void {
  lastPickedColor = color
}

/** Puts the colour that was chosen last, in whichever palette, in front. */
export function rememberPickedColor(): void {
  if (lastPickedColor === undefined) return
  const others = paletteHistory.filter((color) => color !== lastPickedColor)
  setHistory([lastPickedColor, ...others].slice(0, GREATEST_LENGTH))
}

function setHistory(history: readonly string[]): void {
  paletteHistory = history
  for (const notify of watchers) notify()
}

function watch(notify: () => void): () => void {
  watchers.add(notify)
  return () => watchers.delete(notify)
}
