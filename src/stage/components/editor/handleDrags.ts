// What the handles of the transform box do with its target. Pointers have y down, from the
// middle of the view.
import type { Actor } from '#stage/actor/actor.ts'
import { get_actor_center } from '#stage/actor/actorPlacement.ts'
import {
  normalize_angle,
  type Point,
  rad_to_deg,
  rotate_point,
  vector_angle,
} from '#stage/geometry.ts'
import { PlayableType } from '#stage/stageTypes.ts'

import { nodeOf } from '../outlineFollower.ts'
import type { EditorTarget } from './editorBox.ts'
import type { StageEditor } from './stageEditor.ts'

/**
 * Keeps a factor from reaching 0 or changing its sign when the pointer comes close to the middle.
 */
const MIN_SCALE = 0.01

/**
 * Stores the pointer's distance from the middle and the factors at this moment. Each later step is
 * computed from these and not from the step before, so rounding doesn't add up.
 */
export function startScaling(editor: StageEditor, pointer: Point): void {
  const { target } = editor
  if (!target) return
  // Copied as plain numbers, because the node's scale object changes during the drag.
  const { x, y } = nodeOf(target).scale
  editor.is_dragging_scale_btn = true
  editor.old_mouse_r = distance(pointer, pictureCentreOf(target))
  editor.old_scale = { x, y }
  showScale(editor, target)
  editor.events.fire('editor_scale_btn:drag_start', { target_id: target.id })
  editor.app.render()
}

/** Both sides grow by the same, and the picture's middle stays. */
export function scaleByPointer(editor: StageEditor, pointer: Point): void {
  const { target, old_scale } = editor
  if (!target) return
  // Growth is added to both factors, not multiplied: 1 and 2 with a growth of 0.5 become 1.5 and
  // 2.5.
  const growth = growthOf(editor, target, distance(pointer, pictureCentreOf(target)))
  const x = grow(old_scale.x, growth)
  const y = grow(old_scale.y, growth)
  if (target.type === PlayableType.Actor) {
    const { pivot, scale, position, rotation } = target.sprite
    // An actor turns and scales about its pivot, so a new scale would move the picture's middle.
    // The position makes up for that: with a pivot of (10, 0) and a factor going from 1 to 1.5 it
    // shifts by (5, 0), turned by the sprite's rotation. This must come before scaleTarget(),
    // while the sprite still has its old scale. Other targets have their position in the middle
    // already.
    const shift = { x: (x - scale.x) * pivot.x, y: (y - scale.y) * pivot.y }
    const turned = rotate_point(shift, { x: 0, y: 0 }, rotation)
    target.set_pixi_position(position.x + turned.x, position.y + turned.y)
  }
  scaleTarget(editor, target, x, y)
}

/** How much the factors of the drag's start grow when the pointer is that far from the middle. */
export function growthOf(editor: StageEditor, target: EditorTarget, radius: number): number {
  const { width, height } = nodeOf(target).getLocalBounds()
  // The target's picture isn't there yet.
  if (width <= 1 && height <= 1) return 0
  // The local bounds are unscaled, so the result is in units of the scale factor. A 60 by 80
  // picture has half a diagonal of 50; a pointer that goes from 50 to 75 away gives 25 / 50 = 0.5.
  return (radius - editor.old_mouse_r) / (Math.hypot(width, height) / 2)
}

/**
 * Works on the size and puts the sign back, so a mirrored picture stays mirrored: -1 with 0.5
 * gives -1.5, and 0.2 with -0.5 stops at 0.01.
 */
export const grow = (factor: number, growth: number): number =>
  withSignOf(factor, Math.max(Math.abs(factor) + growth, MIN_SCALE))

/** What is mirrored and scaled to 0 has the factor -0. */
export const withSignOf = (factor: number, size: number): number =>
  factor < 0 || Object.is(factor, -0) ? -size : size

/** One step of a drag: tells of it, too. */
export function scaleTarget(editor: StageEditor, target: EditorTarget, x: number, y: number): void {
  // Set first, since the shown value and the events read the scale back from the target.
  target.set_pixi_scale(x, y)
  showScale(editor, target)
  if (target.type === PlayableType.Actor) fireScale(editor, target)
  editor.events.fire('editor_scale_btn:drag_move', { target_id: target.id })
  editor.app.render()
}

/**
 * Actors have sent an update at each step and send a last one here. For other targets this is
 * where scale and size are sent; their steps tell only the id.
 */
export function endScaling(editor: StageEditor, target: EditorTarget): void {
  const { id: target_id } = target
  if (target.type === PlayableType.Actor) {
    fireScale(editor, target)
  } else {
    const data = { scale: target.get_scale(), size: target.get_size() }
    editor.events.fire('video_scale_btn:drag_end', { target_id, data })
  }
  editor.events.fire('editor_scale_btn:drag_end', { target_id })
  editor.app.render()
}

export function startRotating(editor: StageEditor, pointer: Point): void {
  const actor = editor.get_target_actor()
  if (!actor) return
  const centre = pictureCentreOf(actor)
  const { x, y } = actor.sprite.position
  editor.is_dragging_rotate_btn = true
  // Fixed for the whole drag, so that all steps turn about the same point.
  editor.old_rotate_center_pos = centre
  editor.old_mouse_rotation = vector_angle(pointer.x - centre.x, pointer.y - centre.y)
  editor.old_position = { x, y }
  showRotation(editor, actor)
  editor.events.fire('editor_rotate_btn:drag_start', { target_id: actor.id })
  editor.app.render()
}

/** About the picture's middle. */
export function rotateByPointer(editor: StageEditor, pointer: Point): void {
  const actor = editor.get_target_actor()
  if (!actor) return
  const centre = editor.old_rotate_center_pos
  const angle = sweptAngle(editor, pointer, centre)
  // The angle covers only the last step, so the stored position has to move along each time: steps
  // of 10° and 15° add up to 25°.
  editor.old_position = rotate_point(editor.old_position, centre, angle)
  actor.set_pixi_position(editor.old_position.x, editor.old_position.y)
  rotateActor(editor, actor, angle)
}

/** Since the last step, clockwise. */
export function sweptAngle(editor: StageEditor, pointer: Point, centre: Point): number {
  // Reading the angle also stores it, so call this just once for each pointer move; a second call
  // with the same pointer gives 0. A result that is off by a full turn still describes the same
  // turn.
  const before = editor.old_mouse_rotation
  editor.old_mouse_rotation = vector_angle(pointer.x - centre.x, pointer.y - centre.y)
  return editor.old_mouse_rotation - before
}

/** One step of a drag: tells of it, too. Actors that only face left or right turn freely in it. */
export function rotateActor(editor: StageEditor, actor: Actor, angle: number): void {
  // The actor's direction runs against the sprite's rotation. A sprite at 30° that is swept by 10°
  // gets the direction -40°, and below it is set to 40°.
  const direction = normalize_angle(-actor.get_pixi_rotation() - angle)
  actor.set_rotation_value(
    actor.is_rotation_flipped ? normalize_angle(direction + Math.PI) : direction,
  )
  // Uses the direction as drawn, not the stored value, which is half a turn away from it for a
  // flipped actor.
  actor.set_pixi_rotation(-direction)
  showRotation(editor, actor)
  fireRotation(editor, actor)
  editor.events.fire('editor_rotate_btn:drag_move', { target_id: actor.id })
  editor.app.render()
}

export function endRotating(editor: StageEditor, actor: Actor): void {
  // The steps set the value and the sprite's rotation separately. The value now goes through
  // set_rotation() once, before the last update is sent, so that the event carries the outcome.
  actor.set_rotation(actor.get_rotation())
  fireRotation(editor, actor)
  editor.events.fire('editor_rotate_btn:drag_end', { target_id: actor.id })
  editor.app.render()
}

/** Of the target's picture, with y down. */
export const pictureCentreOf = (target: EditorTarget): Point =>
  target.type === PlayableType.Actor
    ? get_actor_center(target, target.sprite.position)
    : target.get_pixi_position()

const distance = (from: Point, to: Point) => Math.hypot(from.x - to.x, from.y - to.y)

/**
 * In percent, from the horizontal factor alone: 0.5 shows as 50.
 */
function showScale(editor: StageEditor, target: EditorTarget): void {
  editor.value.text = String(Math.round(100 * target.get_scale().x))
}

function showRotation(editor: StageEditor, actor: Actor): void {
  editor.value.text = `${Math.round(rad_to_deg(actor.get_rotation()))}°`
}

function fireScale({ events }: StageEditor, actor: Actor): void {
  // The position goes along because scaling about the picture's middle can move the actor.
  const data = { scale: actor.get_scale(), position: actor.get_position() }
  events.fire('actor:update', { target_id: actor.id, data })
}

function fireRotation({ events }: StageEditor, actor: Actor): void {
  const data = { rotation: actor.get_rotation(), position: actor.get_position() }
  events.fire('actor:update', { target_id: actor.id, data })
}
