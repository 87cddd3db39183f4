import { Tamber } from '#editor/editor.ts'

import { getWindowStorage } from '../windowStorage.ts'

const KEY = 'copiedBlocks'

/** A saved work opens as a new page. Blocks that one has cut to paste them there would be in neither work. */
export function keepCopiedBlocks(): void {
  bringBack()
  window.addEventListener('pagehide', keep)
  // The browser's "back" shows a page as it was left, and maybe before the other one has ended.
  window.addEventListener('pageshow', ({ persisted }) => {
    if (persisted) for (const type of HANDS) window.addEventListener(type, bringBackOnce, true)
  })
}

const HANDS = ['pointerdown', 'keydown']

function bringBackOnce(): void {
  for (const type of HANDS) window.removeEventListener(type, bringBackOnce, true)
  bringBack()
}

function keep(): void {
  const { content } = Tamber.runtime_data.clipboard
  if (!content) return
  const texts = [content].flat().map((element) => Tamber.xml.dom_to_text(element))
  try {
    getWindowStorage().setItem(KEY, JSON.stringify(texts))
  } catch (error) {
    // The window has no room for so many.
    console.error(error)
  }
}

function bringBack(): void {
  const texts: string[] = JSON.parse(getWindowStorage().getItem(KEY) ?? '[]')
  const elements = texts.flatMap((text) => Tamber.xml.text_to_dom(text) ?? [])
  if (elements.length === 0) return
  Tamber.runtime_data.clipboard.content = elements.length > 1 ? elements : elements[0]
}
