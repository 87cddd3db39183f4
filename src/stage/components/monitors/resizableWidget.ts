import {
  type Container,
  type DestroyOptions,
  type FederatedPointerEvent,
  Graphics,
  Rectangle,
} from 'pixi.js'

import { DraggableSprite } from '#stage/draggableSprite.ts'
import { is_in_view_rect, type Point } from '#stage/geometry.ts'
import type { LocalEvents } from '#stage/localEvents.ts'
import { followPointer, type PointerDrag } from '#stage/pointerDrag.ts'
import type { StageApp } from '#stage/stageApp.ts'
import type { StageEvents } from '#stage/stageEvents.ts'

/** Legs of the grip's triangle. */
const GRIP_SIZE = 12

/** At 0 a monitor would be gone for good. */
const MIN_SCALE = 0.01

export interface Hold {
  on_move: (event: FederatedPointerEvent) => void
  /** Takes the release; nothing when the drag was broken off. */
  on_end?: (release?: FederatedPointerEvent) => void
  interval_ms?: number
}

/** What shows data on the stage: it can be dragged, and resized by the grip in its corner. */
export abstract class ResizableWidget extends DraggableSprite {
  is_resizing = false
  readonly scale_btn = new Graphics({
    eventMode: 'static',
    cursor: 'pointer',
    hitArea: new Rectangle(0, 0, 18, 18),
  })
  /** The grip lies at its corner, and changes its size. */
  resizable_part: Container | undefined
  /** How far the grip lies inside that corner. */
  protected scale_btn_margin: Point = { x: 6, y: 6 }
  /** Of the grip's moves, in place of the usual one. */
  protected readonly resize_interval_ms?: number
  #held: PointerDrag | undefined

  constructor(id: string, parent: Container, app: StageApp, events: StageEvents) {
    super(id, parent, app, events)
    this.draw_scale_btn()
    const press = (event: FederatedPointerEvent) => this.#start_resizing(event)
    this.scale_btn.on('mousedown', press).on('touchstart', press)
  }

  /** The pointer that holds the grip has moved. */
  protected abstract resize(event: FederatedPointerEvent): void

  get_is_resizing(): boolean {
    return this.is_resizing
  }

  set_resizable_part(part: Container): void {
    this.resizable_part = part
  }

  get_scale_btn_position(): Point | undefined {
    const part = this.resizable_part
    if (!part) return undefined
    const { x, y } = this.scale_btn_margin
    return { x: part.width - x * part.scale.x, y: part.height - y * part.scale.y }
  }

  set_scale_btn_position(): void {
    const position = this.get_scale_btn_position()
    if (position) this.scale_btn.position.copyFrom(position)
  }

  set_scale_btn_visible(visible: boolean): void {
    this.scale_btn.visible = visible
  }

  draw_scale_btn(): void {
    const corners = [
      { x: 0, y: GRIP_SIZE },
      { x: GRIP_SIZE, y: GRIP_SIZE },
      { x: GRIP_SIZE, y: 0 },
    ]
    this.scale_btn.clear().roundShape(corners, 1.2).fill(0x000000)
  }

  is_mouse_out_of_stage(event: FederatedPointerEvent): boolean {
    return !is_in_view_rect(this.app.pointer_position(event), this.app.get_app_view_size())
  }

  /** In stage coordinates. */
  get_position(): Point {
    const { x, y } = this.container.position
    return { x, y: 0 - y }
  }

  set_position(x: number, y: number): void {
    this.container.position.set(x, 0 - y)
  }

  emit_resizable_event(name: string, payload?: unknown): void {
    this.emit_event(name, payload)
  }

  add_resizable_event_listener(...listener: Parameters<LocalEvents['add_listener']>): void {
    this.add_listener(...listener)
  }

  override destroy(options?: DestroyOptions): void {
    this.#held?.stop()
    this.#held = undefined
    this.is_resizing = false
    super.destroy(options)
  }

  /** The pointer of that press leads a part of the widget, not the widget itself: one at a time. */
  protected hold(press: FederatedPointerEvent, { on_move, on_end, interval_ms }: Hold): boolean {
    press.stopPropagation()
    if (this.#held) return false
    this.#held = followPointer(press, {
      id: this.id,
      events: this.events,
      interval_ms,
      on_move,
      on_end: (release) => {
        this.#held = undefined
        on_end?.(release)
      },
    })
    return true
  }

  /** Scales the part so that its corner is as far away as the pointer. */
  protected scale_to_pointer(event: FederatedPointerEvent): void {
    const part = this.resizable_part
    if (!part?.scale.x || this.is_mouse_out_of_stage(event)) return
    const { x, y } = event.getLocalPosition(this.container)
    const { width, height } = part.getLocalBounds()
    part.scale.set(Math.max(MIN_SCALE, Math.hypot(x, y) / Math.hypot(width, height)))
    this.set_scale_btn_position()
    this.app.render()
  }

  #start_resizing(press: FederatedPointerEvent): void {
    const on_end = (release?: FederatedPointerEvent) => {
      this.is_resizing = false
      const part = this.resizable_part
      if (release && part) this.emit_resizable_event('scale_btn_drag_end', part.scale.x)
    }
    const interval_ms = this.resize_interval_ms
    const on_move = (event: FederatedPointerEvent) => this.resize(event)
    if (this.hold(press, { on_move, on_end, interval_ms })) this.is_resizing = true
  }
}
