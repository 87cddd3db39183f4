import type { Vec2 } from './vec2.ts'

export interface Size {
  width: number
  height: number
}

/** Sides in page pixels. */
export interface Box {
  left: number
  top: number
  right: number
  bottom: number
}

export class Rect {
  left: number
  top: number
  width: number
  height: number

  constructor(left: number, top: number, width: number, height: number) {
    this.left = left
    this.top = top
    this.width = width
    this.height = height
  }

  contains([x, y]: Readonly<Vec2>): boolean {
    const { left, top, width, height } = this
    return x >= left && x <= left + width && y >= top && y <= top + height
  }
}

/** The rectangle with room around it, given as top, right, bottom and left. */
export const add_margins = (
  { left, top, width, height }: DOMRect,
  [above = 0, right = 0, below = 0, before = 0]: readonly number[],
): Rect => new Rect(left - before, top - above, width + right + before, height + above + below)
