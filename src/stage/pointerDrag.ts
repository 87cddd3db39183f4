import throttle from 'lodash/throttle.js'
import type { FederatedPointerEvent } from 'pixi.js'

import type { StageEvents } from './stageEvents.ts'

interface DragSteps {
  /** The bus tells the ids of drags to break off. */
  id: string
  events: StageEvents
  on_move: (event: FederatedPointerEvent) => void
  /** Takes the release; nothing when the drag was broken off. */
  on_end: (release?: FederatedPointerEvent) => void
  interval_ms?: number
}

export interface PointerDrag {
  /** Ends the drag if that is its pointer: for a node whose other listeners have to come later. */
  release: (event: FederatedPointerEvent) => void
  /** Ends it without a word. */
  stop: () => void
}

/** Below the length of a frame: a longer one would drop every second move. */
export const DRAG_RATE_LIMIT_INTERVAL = 10

export const RELEASES = ['mouseup', 'touchend', 'mouseupoutside', 'touchendoutside'] as const
const FOLLOWED = ['globalmousemove', 'globaltouchmove', ...RELEASES] as const

/**
 * Follows the pointer of a press, wherever it goes. Call it while the press is told: the node that is
 * told is the one that hears of the release.
 */
export function followPointer(press: FederatedPointerEvent, steps: DragSteps): PointerDrag {
  const { id, events, on_move, on_end, interval_ms = DRAG_RATE_LIMIT_INTERVAL } = steps
  const { currentTarget: node, pointerId } = press
  let isOver = false
  const step = throttle(on_move, interval_ms)
  const follow = (event: FederatedPointerEvent) => {
    if (isOver || event.pointerId !== pointerId) return
    // Of a mouse that lets go over a frame in the page, only its next move tells.
    if (event.type.endsWith('move') && event.buttons) return step(withOwnPlace(event))
    step.flush()
    // A listener of the last move may have broken the drag off.
    if (isOver) return
    stop()
    on_end(event)
  }
  const breakOff = (broken?: string) => {
    if (broken !== undefined && broken !== id) return
    stop()
    on_end()
  }
  const stop = () => {
    isOver = true
    step.cancel()
    for (const type of FOLLOWED) node.off(type, follow)
    events.remove_listener('break', breakOff)
  }
  for (const type of FOLLOWED) node.on(type, follow)
  events.add_listener('break', breakOff)
  return { release: follow, stop }
}

/** The last move may be told a moment later, when the renderer has used its event object for the next event. */
const withOwnPlace = (event: FederatedPointerEvent): FederatedPointerEvent =>
  Object.assign(Object.create(event) as FederatedPointerEvent, { global: event.global.clone() })
