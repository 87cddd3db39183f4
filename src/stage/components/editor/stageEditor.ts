/*
 * Puts a box with handles round one target, an actor or a video, and turns presses on it into
 * moves, scaling, turning or a shift of the rotation centre. A press enters through drag_start,
 * which either starts a handle drag or passes the press on to the target. For a handle,
 * followPointer then feeds drag_move and drag_end. The is_dragging flags tell which handle is
 * held, and both the drag code and the hover code go by them. A new target comes in through
 * #setTarget, which first calls hide so that the drag, cursors and listeners of the old one are
 * gone.
 */
import throttle from 'lodash/throttle.js'
import type { FederatedPointerEvent } from 'pixi.js'

import type { Actor, ActorChange } from '#stage/actor/actor.ts'
import { pressActor } from '#stage/actor/actorInput.ts'
import { is_in_view_rect, type Point } from '#stage/geometry.ts'
import { is_actor } from '#stage/nodeOwners.ts'
import { is_video } from '#stage/playables/videoPlayable.ts'
import { DRAG_RATE_LIMIT_INTERVAL, followPointer, type PointerDrag } from '#stage/pointerDrag.ts'
import type { StageApp } from '#stage/stageApp.ts'
import type { StageData } from '#stage/stageData.ts'
import type { StageEvents } from '#stage/stageEvents.ts'
import { StageError } from '#stage/stageResult.ts'
import { PlayableType } from '#stage/stageTypes.ts'

import type { ResourceLoaderQueue } from '../resourceLoaderQueue.ts'
import { EditorBox, type EditorPictures, type EditorTarget } from './editorBox.ts'
import {
  endRotating,
  endScaling,
  rotateByPointer,
  scaleByPointer,
  startRotating,
  startScaling,
} from './handleDrags.ts'
import {
  actorUnder,
  type CursorName,
  hoverActor,
  moveDragCursor,
  ownerUnder,
  pointerOnBox,
  setSystemCursorVisible,
  showHandleCursor,
} from './hoverCursors.ts'

export interface EditorOptions {
  /** Of the sprite sheet with the handles. */
  url: string
  texture_name: EditorPictures
  cursor_move_url: string
}

/** The box with which an actor or a video is moved, scaled and turned by hand. */
export class StageEditor extends EditorBox {
  readonly data: StageData
  readonly events: StageEvents
  readonly loader: ResourceLoaderQueue
  target: EditorTarget | undefined
  /**
   * hide() leaves this as it was, so it names the kind of the last target even while there is
   * none. #showButtons goes by it to decide about the rotate and menu buttons.
   */
  target_type: EditorTarget['type'] | undefined
  /** The target's rotation centre is moved, and nothing else. */
  is_in_pivot_mode = false
  is_dragging_scale_btn = false
  is_dragging_rotate_btn = false
  is_dragging_rotate_center = false
  /** Any actor of the page. */
  is_dragging_actor = false
  is_mouse_in = false
  /** The actor beneath the box that was told to be under the mouse. */
  mouseover_target_id: string | undefined
  old_scale: Point = { x: 1, y: 1 }
  old_mouse_r = 0
  old_mouse_rotation = 0
  old_position: Point = { x: 0, y: 0 }
  old_rotate_center_pos: Point = { x: 0, y: 0 }
  /**
   * In a drag of the rotation centre, the pointer's place at the previous step, in the box's own
   * coordinates.
   */
  old_mouse_pos: Point = { x: 0, y: 0 }
  #handleDrag: PointerDrag | undefined

  constructor(
    { url, texture_name, cursor_move_url }: EditorOptions,
    app: StageApp,
    data: StageData,
    events: StageEvents,
    loader: ResourceLoaderQueue,
  ) {
    super(app, cursor_move_url)
    this.data = data
    this.events = events
    this.loader = loader
    loader.add({
      url,
      on_success: ({ textures }) => {
        // The sheet may arrive after destroy(), when the sprites that would take the textures are
        // gone.
        if (this.editor.destroyed) return
        this.set_textures(textures, texture_name)
        app.render()
      },
    })
    this.editor
      .on('mousedown', this.drag_start)
      .on('touchstart', this.drag_start)
      .on('globalmousemove', this.set_cursor_when_hover)
      .on('globalmousemove', this.on_mouse_move_fake_actor_over_out)
      // Not "mouseover" and "mouseout": they also tell of moves from one part of the box to the next.
      .on('mouseenter', this.on_mouse_in)
      .on('mouseleave', this.on_mouse_out)
      .on('rightclick', this.on_right_click)
    this.rotation_center.on('mouseover', () => this.#showRotateCenter('hover'))
    this.rotation_center.on('mouseout', () => this.#showRotateCenter('active'))
    // These three sit on the event hub that was passed in, so they outlive the box unless
    // destroy() removes them. Removal needs the very same function, which the arrow fields provide
    // along with a fixed `this`.
    events.add_listener('break', this.on_break)
    events.add_listener('actor:drag_start', this.on_actor_drag_start)
    events.add_listener('actor:drag_end', this.on_actor_drag_end)
  }

  set_target_actor(actor_id: string): StageError | undefined {
    const actor = this.data.get_internal_actor(actor_id)
    if (!actor) return new StageError(`Cannot find actor ${actor_id}`)
    // Choosing the present target again must change nothing: #setTarget would break off a drag
    // that is under way.
    if (actor === this.target) return undefined
    this.#setTarget(actor)
    this.rotation_center.visible = true
    if (!this.is_in_pivot_mode) this.#setActorButtonsVisible(true)
    // The box now lies over this actor, and hoverActor never reports the target as hovered, so a
    // hover that was told earlier is ended here.
    this.events.fire('actor:mouseout', { target_id: actor_id })
    this.app.render()
    return undefined
  }

  /** Anything but a video is ignored. */
  set_target_video(playable: unknown): void {
    if (!is_video(playable) || playable === this.target) return
    this.#setTarget(playable)
    this.rotation_center.visible = false
    this.#setActorButtonsVisible(false)
    this.app.render()
  }

  /**
   * Also the target's 'destroy' listener, so a target that ends takes the box away with it.
   * Without a target it does nothing, which lets #setTarget and destroy() call it at any time.
   * Pivot mode is left as it is and holds for the next target.
   */
  readonly hide = (): void => {
    const { target } = this
    if (!target) return
    this.#breakDrag()
    this.cursor_scale.visible = false
    this.cursor_rotate.visible = false
    target.remove_listener('change', this.#onTargetChange)
    target.remove_listener('destroy', this.hide)
    this.target = undefined
    this.editor.visible = false
    this.app.render()
  }

  /**
   * True while there is a target, even if the box is invisible because the target is.
   */
  get_displayed(): boolean {
    return this.target !== undefined
  }

  get_target_id(): string | undefined {
    return this.target?.id
  }

  get_target_actor(): Actor | undefined {
    return this.target?.type === PlayableType.Actor ? this.target : undefined
  }

  get_current_target_type(): EditorTarget['type'] | undefined {
    return this.target_type
  }

  toggle_pivot_mode(is_on: boolean): void {
    if (!this.target) return
    // Has to come before #showButtons below: breaking off a scale or rotate drag shows the buttons
    // again, and in pivot mode they must end up hidden.
    this.#breakDrag()
    this.is_in_pivot_mode = is_on
    this.rotation_center.eventMode = is_on ? 'static' : 'none'
    // Then presses of the box reach nothing, neither target nor what is beneath.
    this.editor_box.eventMode = is_on ? 'passive' : 'static'
    this.#showButtons(!is_on)
    this.#showRotateCenter(is_on ? 'active' : 'default')
  }

  get_is_in_pivot_mode(): boolean {
    return this.is_in_pivot_mode
  }

  /**
   * Counts a drag of the target itself as well as one of a handle, so drag_start turns down a new
   * press during either.
   */
  get_is_dragging(): boolean {
    return this.#isHandleDragged() || (this.target?.is_dragging() ?? false)
  }

  destroy(): void {
    // Comes first because it still changes the box's nodes and renders, which needs them to exist.
    this.hide()
    this.on_mouse_move_fake_actor_over_out.cancel()
    this.events.remove_listener('break', this.on_break)
    this.events.remove_listener('actor:drag_start', this.on_actor_drag_start)
    this.events.remove_listener('actor:drag_end', this.on_actor_drag_end)
    this.editor.destroy({ children: true })
  }

  // Hosts replace these four for all editors.

  drag_start_scale_btn(pointer: Point): void {
    startScaling(this, pointer)
  }

  drag_move_scale_btn(pointer: Point): void {
    scaleByPointer(this, pointer)
  }

  drag_start_rotate_btn(pointer: Point): void {
    startRotating(this, pointer)
  }

  drag_move_rotate_btn(pointer: Point): void {
    rotateByPointer(this, pointer)
  }

  drag_start_rotate_center(event: FederatedPointerEvent): void {
    this.is_dragging_rotate_center = true
    this.old_mouse_pos = this.editor.toLocal(event.global)
  }

  /** The picture stays. */
  drag_move_rotate_center(event: FederatedPointerEvent): void {
    const pointer = this.editor.toLocal(event.global)
    const { position } = this.rotation_center
    // Adds the difference since the last step instead of jumping to the pointer, so the dot keeps
    // its distance from the point where it was grabbed. Pressed at x 52 and moved to 57, the
    // pointer shifts the dot by 5.
    position.x += pointer.x - this.old_mouse_pos.x
    position.y += pointer.y - this.old_mouse_pos.y
    this.old_mouse_pos = pointer
    const actor = this.get_target_actor()
    if (!actor) return
    this.#movePivot(actor)
    const data = { position: actor.get_position() }
    this.events.fire('actor:update', { target_id: actor.id, data })
    this.app.render()
  }

  /**
   * Sorts a press by the part of the box it hit. In pivot mode only the dot reacts; otherwise the
   * scale and rotate handles start a followed drag, the menu button just fires its event, and
   * everything else becomes a press of the target.
   */
  readonly drag_start = (event: FederatedPointerEvent): void => {
    const { target } = this
    // A second finger has to wait.
    if (!target || this.get_is_dragging()) return
    const node = event.target
    if (this.is_in_pivot_mode) {
      if (node !== this.rotation_center) return
      this.drag_start_rotate_center(event)
      this.#followHandle(event, target.id)
    } else if (node === this.scale_btn) {
      this.set_btn_drag_start_status('cursor_scale', pointerOnBox(this, event))
      // Called as a method and not as startScaling directly, so that a host's replacement takes
      // effect. The same goes for the other three handle methods.
      this.drag_start_scale_btn(this.#pointerOnStage(event))
      this.#followHandle(event, target.id)
    } else if (node === this.rotate_btn) {
      this.set_btn_drag_start_status('cursor_rotate', pointerOnBox(this, event))
      this.drag_start_rotate_btn(this.#pointerOnStage(event))
      this.#followHandle(event, target.id)
    } else if (node === this.menu_btn) {
      const data = { position: this.app.pointer_position(event) }
      this.events.fire('editor_menu_btn:selected', { target_id: target.id, data })
    } else {
      // A press on the box may be meant for something else beneath it. get_hit_target can then
      // switch the target, and the same press goes on to the new one, so selecting and dragging
      // need no second press.
      const pressed = node === this.editor_box ? this.get_hit_target(event) : target
      if (is_video(pressed)) pressed.start_drag(event)
      else if (pressed) pressActor(pressed, event)
    }
  }

  /** Of a handle. The target itself follows the pointer that it was given. */
  readonly drag_move = (event: FederatedPointerEvent): void => {
    // Steps outside the view are dropped: the handle stays where the last point inside put it
    // until the pointer comes back or is released.
    if (!this.check_mouse_pos_is_in_stage(event)) return
    if (this.is_dragging_rotate_center) {
      this.drag_move_rotate_center(event)
    } else if (this.is_dragging_scale_btn) {
      this.drag_move_scale_btn(this.#pointerOnStage(event))
      moveDragCursor(this, 'cursor_scale', event)
    } else if (this.is_dragging_rotate_btn) {
      this.drag_move_rotate_btn(this.#pointerOnStage(event))
      moveDragCursor(this, 'cursor_rotate', event)
    }
  }

  readonly drag_end = (event: FederatedPointerEvent): void => {
    const { target } = this
    const actor = this.get_target_actor()
    if (!target) return
    if (this.is_dragging_rotate_center) {
      this.is_dragging_rotate_center = false
      if (!actor) return
      // The pivot is set once more from the dot's final place before listeners hear of the end.
      this.#movePivot(actor)
      this.events.fire('editor_rotation_center:drag_end', { target_id: actor.id })
      this.app.render()
    } else if (this.is_dragging_rotate_btn) {
      // Cleared before the cursor status is reset, since that can fire hover events: a listener
      // that asks get_is_dragging() would otherwise still hear of this handle.
      this.is_dragging_rotate_btn = false
      this.set_btn_drag_end_status('cursor_rotate', event)
      if (actor) endRotating(this, actor)
    } else if (this.is_dragging_scale_btn) {
      this.is_dragging_scale_btn = false
      this.set_btn_drag_end_status('cursor_scale', event)
      endScaling(this, target)
    }
  }

  /** What is under the pointer becomes the target; over nothing it stays the same. */
  get_hit_target(event: FederatedPointerEvent): EditorTarget | undefined {
    const owner = ownerUnder(this, event)
    // An actor that the data doesn't know leaves the old target in place; the returned error isn't
    // used here.
    if (is_actor(owner)) this.set_target_actor(owner.id)
    else this.set_target_video(owner)
    return this.target
  }

  check_mouse_pos_is_in_stage(event: FederatedPointerEvent): boolean {
    return is_in_view_rect(this.app.pointer_position(event), this.app.get_app_view_size())
  }

  /** The cursor's picture takes the place of handles and system cursor. */
  set_btn_drag_start_status(cursor: CursorName, pointer: Point): void {
    setSystemCursorVisible(this, false)
    this[cursor].position.copyFrom(pointer)
    this[cursor].visible = true
    this.value_bar.visible = true
    this.update_value_bar(pointer)
    this.set_btns_visible(false)
  }

  /** Without the release everything is as if the pointer were elsewhere. */
  set_btn_drag_end_status(cursor: CursorName, release?: FederatedPointerEvent): void {
    setSystemCursorVisible(this, true)
    this.value_bar.visible = false
    this.#showButtons(true)
    this[cursor].visible = false
    // A finger that is lifted isn't over anything.
    if (!release || release.pointerType === 'touch') return
    const handle = cursor === 'cursor_scale' ? this.scale_btn : this.rotate_btn
    // The handles are visible again by now. If the release was over the handle, its picture stays
    // as the hover cursor; if not, the actor beneath is told at once instead of at the next mouse
    // move.
    this[cursor].visible = handle.containsPoint(handle.toLocal(release.global))
    if (!this[cursor].visible) hoverActor(this, actorUnder(this, release))
  }

  readonly set_cursor_when_hover = (event: FederatedPointerEvent): void => {
    // During a handle drag the picture has to stay even when the pointer isn't over the handle,
    // where showHandleCursor would hide it.
    if (!this.#isHandleDragged()) showHandleCursor(this, event)
  }

  readonly on_mouse_in = (): void => {
    this.is_mouse_in = true
  }

  readonly on_mouse_out = (): void => {
    this.is_mouse_in = false
    // Forgotten without an event. On the next entry the same actor counts as new and gets its
    // mouseover again.
    this.mouseover_target_id = undefined
  }

  /** The box takes the mouse from the actors beneath it, so it tells in their place. */
  readonly on_mouse_move_fake_actor_over_out = throttle(
    (event: FederatedPointerEvent): void => {
      if (!this.is_mouse_in || this.is_in_pivot_mode) return
      if (this.is_dragging_actor || this.#isHandleDragged()) return
      // Over a handle or the dot no actor counts as hovered, so undefined is passed and hoverActor
      // ends the last hover.
      hoverActor(this, event.target === this.editor_box ? actorUnder(this, event) : undefined)
    },
    DRAG_RATE_LIMIT_INTERVAL,
    // The renderer uses its event object for the next event.
    { trailing: false },
  )

  readonly on_right_click = (): void => {
    if (this.target) this.events.fire('editor:rightclick', { target_id: this.target.id })
  }

  readonly on_break = (target_id?: string): void => {
    // A break without an id concerns any target, one with an id only the target that has it.
    if (target_id !== undefined && target_id !== this.target?.id) return
    // Leaving pivot mode breaks off the drag too, so #breakDrag isn't needed in this branch.
    if (this.is_in_pivot_mode) this.toggle_pivot_mode(false)
    else this.#breakDrag()
  }

  readonly on_actor_drag_start = (): void => {
    this.is_dragging_actor = true
  }

  readonly on_actor_drag_end = (): void => {
    this.is_dragging_actor = false
  }

  /**
   * Leaves the buttons, the dot and the rendering to its callers, because an actor and a video
   * show different parts.
   */
  #setTarget(target: EditorTarget): void {
    this.hide()
    this.target = target
    this.target_type = target.type
    this.editor.label = target.id
    this.editor.visible = target.get_visible()
    this.draw_editor(target)
    target.add_listener('change', this.#onTargetChange)
    target.add_listener('destroy', this.hide)
  }

  readonly #onTargetChange = (change: ActorChange): void => {
    const { target } = this
    if (!target) return
    // Compared with undefined because false is a real value here, as 0 is for the rotation below.
    if (change.visible !== undefined) this.editor.visible = change.visible
    // A new angle, scale or picture has the box drawn anew, while a change of place or pivot alone
    // only repositions it.
    if (change.rotation !== undefined || change.scale || change.texture) this.draw_editor(target)
    else if (change.position || change.pivot) this.update_editor_position(target)
  }

  #followHandle(press: FederatedPointerEvent, id: string): void {
    this.#handleDrag = followPointer(press, {
      id,
      events: this.events,
      on_move: this.drag_move,
      // Without a release event the drag ended in some other way, and drag_end, which fires events
      // and tests the release point, is left out.
      on_end: (release) => release && this.drag_end(release),
    })
  }

  /** Without a notice. */
  #breakDrag(): void {
    // Following stops before the flags are cleared, and the cursor status is reset only for the
    // handle that was held. What the drag has changed so far stays changed.
    this.#handleDrag?.stop()
    this.#handleDrag = undefined
    if (this.is_dragging_scale_btn) this.set_btn_drag_end_status('cursor_scale')
    if (this.is_dragging_rotate_btn) this.set_btn_drag_end_status('cursor_rotate')
    this.is_dragging_scale_btn = false
    this.is_dragging_rotate_btn = false
    this.is_dragging_rotate_center = false
    this.is_dragging_actor = false
  }

  #isHandleDragged(): boolean {
    return (
      this.is_dragging_scale_btn || this.is_dragging_rotate_btn || this.is_dragging_rotate_center
    )
  }

  /** Those that the target can use. */
  #showButtons(visible: boolean): void {
    this.scale_btn.visible = visible
    this.#setActorButtonsVisible(visible && this.target_type === PlayableType.Actor)
  }

  #setActorButtonsVisible(visible: boolean): void {
    this.rotate_btn.visible = visible
    this.menu_btn.visible = visible
  }

  #showRotateCenter(state: 'default' | 'active' | 'hover'): void {
    this.draw_rotate_center(state)
    this.app.render()
  }

  /** Moves the actor's rotation centre to where the dot is. */
  #movePivot(actor: Actor): void {
    // Turns the dot's place from the box's coordinates into those of the Pixi stage, where y grows
    // downwards. The actor takes a y that grows upwards, so a dot at (30, -40) becomes (30, 40).
    // Subtracting from 0 gives 0 and not -0 when y is 0.
    const { x, y } = this.app.get_app().stage.toLocal(this.rotation_center.position, this.editor)
    actor.set_pivot_by_stage_point(x, 0 - y)
  }

  /**
   * For the handle methods, with y turned round: a pointer at (120, 50) is passed on as (120,
   * -50). The menu event, in contrast, gets the position unturned.
   */
  #pointerOnStage(event: FederatedPointerEvent): Point {
    const { x, y } = this.app.pointer_position(event)
    return { x, y: 0 - y }
  }
}
