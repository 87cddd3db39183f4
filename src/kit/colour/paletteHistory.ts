// The colours used last, shared by all palettes for the page's life.
import { useSyncExternalStore } from 'react'

const GREATEST_LENGTH = 9

let paletteHistory: readonly string[] = []
let lastPickedColor: string | undefined
const watchers = new Set<() => void>()

/** The first palette's own colour begins it. */
export function usePaletteHistory(color: string): readonly string[] {
  // Already in the first drawing: whoever finds the palette a place measures that.
  if (paletteHistory.length === 0) paletteHistory = [color]
  return useSyncExternalStore(watch, () => paletteHistory)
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
