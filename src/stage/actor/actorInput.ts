import throttle from 'lodash/throttle.js'
import type { FederatedPointerEvent } from 'pixi.js'

import { ClickTimer, is_let_go } from '../clickTimer.ts'
import { clamp_range, is_in_view_rect, type Point } from '../geometry.ts'
import type { Actor } from './actor.ts'
import { get_actor_center } from './actorPlacement.ts'

export interface DragData {
  pointer_id: number
  /** Where the pointer was at the last accepted move, y down. */
  old_pos: Point
  /** Stops listening to the pointer. */
  stop: () => void
}

/** Below the length of a frame: a longer one would drop every second move. */
const DRAG_RATE_LIMIT_INTERVAL = 10

const PRESSES = ['mousedown', 'touchstart'] as const
const RELEASES = ['mouseup', 'touchend', 'mouseupoutside', 'touchendoutside'] as const
const OTHERS = ['mouseover', 'mouseout', 'rightclick'] as const

/** Presses, clicks and drags come before the bus's event of the same name as the pointer's. */
export function listenToPointer(actor: Actor): void {
  const { sprite } = actor
  const clicks = new ClickTimer()
  for (const type of [...PRESSES, ...RELEASES]) {
    sprite.on(type, (event) => {
      if (clicks.follow(event, type)) actor.emit_mouse_event(event, 'actor:click')
    })
  }
  for (const type of PRESSES) sprite.on(type, (event) => press(actor, event))
  for (const type of RELEASES) sprite.on(type, (event) => endDrag(actor, event))
  for (const type of [...PRESSES, ...RELEASES, ...OTHERS]) {
    sprite.on(type, (event: FederatedPointerEvent) =>
      actor.emit_mouse_event(event, `actor:${type}`),
    )
  }
}

function press(actor: Actor, event: FederatedPointerEvent): void {
  actor.events.fire('actor:selected', { target_id: actor.id })
  if (!actor.is_draggable || actor.sprite.destroyed) return
  startDrag(actor, event)
  firePosition(actor, 'actor:drag_start')
}

function startDrag(actor: Actor, event: FederatedPointerEvent): void {
  stopDrag(actor)
  const { sprite, events } = actor
  // Without a late call: the renderer uses its event object for the next event.
  const onMove = throttle(
    (move: FederatedPointerEvent) => drag(actor, move),
    DRAG_RATE_LIMIT_INTERVAL,
    { trailing: false },
  )
  const onBreak = (id?: string) => {
    if (id === undefined || id === actor.id) stopDrag(actor)
  }
  // The pointer steers on when it leaves the picture, and the canvas.
  sprite.on('globalmousemove', onMove)
  sprite.on('globaltouchmove', onMove)
  events.add_listener('break', onBreak)
  actor.drag_data = {
    pointer_id: event.pointerId,
    old_pos: pointerOf(actor, event),
    stop: () => {
      sprite.off('globalmousemove', onMove)
      sprite.off('globaltouchmove', onMove)
      events.remove_listener('break', onBreak)
    },
  }
}

function drag(actor: Actor, event: FederatedPointerEvent): void {
  const { drag_data } = actor
  if (!actor.is_draggable || drag_data?.pointer_id !== event.pointerId) return
  if (is_let_go(event)) return endDrag(actor, event)
  const pointer = pointerOf(actor, event)
  const view = actor.app.get_app_view_size()
  if (!is_in_view_rect(pointer, view)) return
  const { position } = actor.sprite
  const target = {
    x: position.x + pointer.x - drag_data.old_pos.x,
    y: position.y + pointer.y - drag_data.old_pos.y,
  }
  drag_data.old_pos = pointer
  if (actor.has_drag_protection) {
    const centre = get_actor_center(actor, target)
    target.x += clamp_range(-view.width / 2, view.width / 2, centre.x) - centre.x
    target.y += clamp_range(-view.height / 2, view.height / 2, centre.y) - centre.y
  }
  actor.set_pixi_position(target.x, target.y)
  actor.app.render()
  firePosition(actor, 'actor:drag_move')
  firePosition(actor, 'actor:update')
}

function endDrag(actor: Actor, event: FederatedPointerEvent): void {
  if (actor.drag_data?.pointer_id !== event.pointerId) return
  stopDrag(actor)
  if (!actor.is_draggable) return
  firePosition(actor, 'actor:drag_end')
  if (actor.sprite.destroyed) return
  actor.emit_event('change', { position: actor.sprite.position })
  actor.app.render()
}

/** Without any event. */
export function stopDrag(actor: Actor): void {
  actor.drag_data?.stop()
  actor.drag_data = undefined
}

function pointerOf(actor: Actor, event: FederatedPointerEvent): Point {
  const { x, y } = actor.app.pointer_position(event)
  return { x, y: 0 - y }
}

function firePosition(actor: Actor, name: string): void {
  if (actor.sprite.destroyed) return
  actor.events.fire(name, { target_id: actor.id, data: { position: actor.get_position() } })
}
