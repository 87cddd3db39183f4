// Which way actors and backgrounds face, and which of their sides are mirrored for it.
import { normalize_angle, type Point } from './geometry.ts'
import { RotationType } from './stageTypes.ts'

interface Facing {
  rotation_type: RotationType
  rotation_value: number
  is_horizontal_flipped: boolean
  is_vertical_flipped: boolean
  /** Mirrored because it faces left. */
  is_rotation_flipped: boolean
  get_pixi_scale: () => Point
  set_pixi_scale: (x: number, y: number) => void
  set_pixi_rotation: (rotation: number) => void
}

/** Which way of flipping mirrors each axis. */
export interface FlipAxes {
  x: 'horizontal' | 'vertical'
  y: 'horizontal' | 'vertical'
}

const STAGE_FLIP_AXES: FlipAxes = { x: 'vertical', y: 'horizontal' }

/** The mirrored sides stay, so a negative factor counts as 0. */
export function setScale(it: Facing, x: number, y: number, axes = STAGE_FLIP_AXES): void {
  const isMirrored = it.is_rotation_flipped !== it[`is_${axes.x}_flipped`]
  it.set_pixi_scale(
    Math.max(x, 0) * (isMirrored ? -1 : 1),
    Math.max(y, 0) * (it[`is_${axes.y}_flipped`] ? -1 : 1),
  )
}

export function setFlipped(it: Facing, kind: string, axes = STAGE_FLIP_AXES): void {
  if (kind !== axes.x && kind !== axes.y) return
  const { x, y } = it.get_pixi_scale()
  it.set_pixi_scale(kind === axes.x ? -x : x, kind === axes.y ? -y : y)
  it[`is_${kind}_flipped`] = !it[`is_${kind}_flipped`]
}

export function setRotation(it: Facing, angle: number): void {
  const direction = normalize_angle(angle)
  const type = it.rotation_type
  it.rotation_value = direction
  // Straight up counts as left, straight down as right.
  const isFacingLeft = direction >= Math.PI / 2 || direction < -Math.PI / 2
  const isMirrored = type === RotationType.LEFT_RIGHT && isFacingLeft
  it.set_pixi_rotation(type === RotationType.ALL ? 0 - direction : 0)
  if (isMirrored === it.is_rotation_flipped) return
  it.is_rotation_flipped = isMirrored
  const { x, y } = it.get_pixi_scale()
  it.set_pixi_scale(-x, y)
}
