import type { FederatedPointerEvent } from 'pixi.js'

import { ClickTimer } from '../clickTimer.ts'
import { clamp_range, is_in_view_rect, type Point } from '../geometry.ts'
import { followPointer, type PointerDrag, RELEASES } from '../pointerDrag.ts'
import type { Actor } from './actor.ts'
import { get_actor_center } from './actorPlacement.ts'

export interface DragData extends PointerDrag {
  /** Where the pointer was at the last accepted move, y down. */
  old_pos: Point
}

const PRESSES = ['mousedown', 'touchstart'] as const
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
  for (const type of PRESSES) sprite.on(type, (event) => pressActor(actor, event))
  for (const type of RELEASES) sprite.on(type, (event) => actor.drag_data?.release(event))
  for (const type of [...PRESSES, ...RELEASES, ...OTHERS]) {
    sprite.on(type, (event: FederatedPointerEvent) =>
      actor.emit_mouse_event(event, `actor:${type}`),
    )
  }
}

/** Takes presses of other nodes, too: the node that hears the press leads the actor. */
export function pressActor(actor: Actor, event: FederatedPointerEvent): void {
  actor.events.fire('actor:selected', { target_id: actor.id })
  if (!actor.is_draggable || actor.sprite.destroyed) return
  stopDrag(actor)
  const { id, events } = actor
  actor.drag_data = {
    old_pos: pointerOf(actor, event),
    ...followPointer(event, {
      id,
      events,
      on_move: (move) => drag(actor, move),
      on_end: (release) => endDrag(actor, release),
    }),
  }
  actor.emit_event('drag_start', event)
  firePosition(actor, 'actor:drag_start')
}

function drag(actor: Actor, event: FederatedPointerEvent): void {
  const { drag_data } = actor
  if (!actor.is_draggable || !drag_data) return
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

function endDrag(actor: Actor, release?: FederatedPointerEvent): void {
  actor.drag_data = undefined
  if (!release || !actor.is_draggable) return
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
