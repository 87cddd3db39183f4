import {
  grow,
  growthOf,
  pictureCentreOf,
  rotateActor,
  scaleTarget,
  startRotating,
  startScaling,
  sweptAngle,
  withSignOf,
} from '#stage/components/editor/handleDrags.ts'
import { StageEditor } from '#stage/components/editor/stageEditor.ts'
import { type Point, vector_angle } from '#stage/geometry.ts'

/** Where the middles of the targets were when their drags began. */
const centres = new WeakMap<StageEditor, Point>()

/**
 * For the transform boxes of all stages: an actor is scaled and turned about its own position, and
 * keeps its proportions.
 */
export function replaceStageEditorDrags(): void {
  const { prototype } = StageEditor
  prototype.drag_start_scale_btn = startScalingInProportion
  prototype.drag_move_scale_btn = scaleInProportion
  prototype.drag_start_rotate_btn = startRotatingInPlace
  prototype.drag_move_rotate_btn = rotateInPlace
}

function startScalingInProportion(this: StageEditor, pointer: Point): void {
  if (this.target) centres.set(this, pictureCentreOf(this.target))
  startScaling(this, pointer)
}

function scaleInProportion(this: StageEditor, pointer: Point): void {
  const { target, old_scale } = this
  const centre = centres.get(this)
  if (!target || !centre) return
  const radius = Math.hypot(pointer.x - centre.x, pointer.y - centre.y)
  const x = grow(old_scale.x, growthOf(this, target, radius))
  const ratio = Math.abs(old_scale.x / old_scale.y)
  // Of a target that was scaled to 0 there is none to keep.
  const height = Math.abs(x) / (ratio > 0 && Number.isFinite(ratio) ? ratio : 1)
  scaleTarget(this, target, x, withSignOf(old_scale.y, height))
}

function startRotatingInPlace(this: StageEditor, pointer: Point): void {
  startRotating(this, pointer)
  const { x, y } = this.old_position
  this.old_mouse_rotation = vector_angle(pointer.x - x, pointer.y - y)
}

function rotateInPlace(this: StageEditor, pointer: Point): void {
  const actor = this.get_target_actor()
  if (actor) rotateActor(this, actor, sweptAngle(this, pointer, this.old_position))
}
