import type { Text } from 'pixi.js'

import type { Size } from '#stage/geometry.ts'

const SMALLEST_SCALE = 0.3

/** Breaks its lines, and writes smaller letters while they need more room. */
export function fitText(text: Text, room: Size): void {
  Object.assign(text.style, { wordWrap: true, breakWords: true })
  for (let scale = 1; scale > SMALLEST_SCALE; scale *= 0.9) {
    text.style.wordWrapWidth = room.width / scale
    text.scale.set(scale)
    if (text.height <= room.height) return
  }
}
