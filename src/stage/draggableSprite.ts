import { Container, type DestroyOptions, type FederatedPointerEvent, Texture } from 'pixi.js'

import { clamp_range, type Point, type Size } from './geometry.ts'
import { LocalEvents } from './localEvents.ts'
import { setOwner } from './nodeOwners.ts'
import { followPointer, type PointerDrag } from './pointerDrag.ts'
import type { StageApp } from './stageApp.ts'
import type { StageEvents } from './stageEvents.ts'
import { textureFrom } from './textures/textureCache.ts'

interface DragData extends PointerDrag {
  /** Where the pointer was at the last move, in the renderer's coordinates. */
  old_pos: Point
}

/** What can be dragged on a stage beside its actors. It never leaves the view. */
export class DraggableSprite extends LocalEvents {
  readonly id: string
  readonly app: StageApp
  readonly events: StageEvents
  readonly container = new Container({ eventMode: 'static' })
  is_draggable = true
  /** Otherwise the origin is the top left corner. */
  is_origin_in_center = false
  drag_data: DragData | undefined

  constructor(id: string, parent: Container, app: StageApp, events: StageEvents) {
    super()
    this.id = id
    this.app = app
    this.events = events
    this.container.label = id
    setOwner(this.container, this)
    parent.addChild(this.container)
    this.container.on('mousedown', (event) => this.start_drag(event))
    this.container.on('touchstart', (event) => this.start_drag(event))
  }

  /** Rejects when the picture can't be loaded. Without a source it is empty. */
  async load_texture(source?: string): Promise<Texture> {
    return source ? textureFrom(source) : Texture.EMPTY
  }

  set_origin_in_center(is_origin_in_center: boolean): void {
    this.is_origin_in_center = is_origin_in_center
  }

  set_draggable(draggable: boolean): void {
    this.is_draggable = draggable
    this.emit_event('change', { draggable })
  }

  set_visible(visible: boolean): void {
    this.container.visible = visible
    this.emit_event('change', { visible })
  }

  get_draggable(): boolean {
    return this.is_draggable
  }

  get_visible(): boolean {
    return this.container.visible
  }

  /** As it is shown. */
  get_size(): Size {
    const { width, height } = this.container
    return { width, height }
  }

  is_dragging(): boolean {
    return this.drag_data !== undefined
  }

  destroy(options: DestroyOptions = { children: true }): void {
    this.#stopDrag()
    this.emit_event('destroy')
    this.container.destroy(options)
  }

  /** Takes presses of other nodes, too: the one that hears the press leads this. */
  start_drag(event: FederatedPointerEvent): void {
    if (!this.is_draggable) return
    this.#stopDrag()
    const { id, events } = this
    this.drag_data = {
      old_pos: this.#pointerOf(event),
      ...followPointer(event, {
        id,
        events,
        on_move: (move) => this.#drag(move),
        on_end: (release) => this.#endDrag(release),
      }),
    }
    this.emit_event('drag_start')
  }

  #drag(event: FederatedPointerEvent): void {
    if (!this.is_draggable || !this.drag_data) return
    const { position } = this.container
    const { old_pos } = this.drag_data
    const pointer = this.#pointerOf(event)
    this.drag_data.old_pos = pointer
    const target = { x: position.x + pointer.x - old_pos.x, y: position.y + pointer.y - old_pos.y }
    const { width, height } = this.container.getBounds()
    const view = this.app.get_app_view_size()
    position.set(
      this.#limit(target.x, width, view.width),
      this.#limit(target.y, height, view.height),
    )
    this.emit_event('change', { position })
    this.emit_event('drag_move')
    this.app.render()
  }

  /** What is larger than the view may leave it on two sides, but shows no gap. */
  #limit(place: number, length: number, view: number): number {
    const before = this.is_origin_in_center ? length / 2 : 0
    const start = before - view / 2
    const end = view / 2 - length + before
    return clamp_range(Math.min(start, end), Math.max(start, end), place)
  }

  #endDrag(release?: FederatedPointerEvent): void {
    this.drag_data = undefined
    if (!release) return
    this.app.render()
    if (this.is_draggable) this.emit_event('drag_end')
  }

  #stopDrag(): void {
    this.drag_data?.stop()
    this.drag_data = undefined
  }

  /** Outside the view it counts as being on the border. */
  #pointerOf(event: FederatedPointerEvent): Point {
    const { width, height } = this.app.get_app_view_size()
    const { x, y } = this.app.pointer_position(event)
    return {
      x: clamp_range(-width / 2, width / 2, x),
      y: clamp_range(-height / 2, height / 2, 0 - y),
    }
  }
}
