import type { FederatedPointerEvent } from 'pixi.js'

const CLICK_MS = 1000

/** A click is a release soon after the press of the same pointer. */
export class ClickTimer {
  /** When the pointers went down that still are. */
  readonly #presses = new Map<number, number>()

  is_pressed_by({ pointerId }: FederatedPointerEvent): boolean {
    return this.#presses.has(pointerId)
  }

  /** Takes every event of the pointers, by names that end as the renderer's do. Tells which ones click. */
  follow(event: FederatedPointerEvent, name: string): boolean {
    const { pointerId } = event
    if (/(mousedown|touchstart)$/.test(name)) this.#presses.set(pointerId, Date.now())
    if (!/(mouseup|touchend)(outside)?$/.test(name) && !is_let_go(event)) return false
    const start = this.#presses.get(pointerId) ?? -Infinity
    this.#presses.delete(pointerId)
    return /(mouseup|touchend)$/.test(name) && Date.now() - start < CLICK_MS
  }
}

/** Of a mouse that lets go over a frame in the page, only its next move tells. */
const is_let_go = ({ type, buttons }: FederatedPointerEvent): boolean =>
  type.endsWith('move') && !buttons
