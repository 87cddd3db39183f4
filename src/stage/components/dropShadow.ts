import 'pixi.js/filters'
import { DropShadowFilter } from 'pixi-filters/drop-shadow'
import type { Container, Graphics } from 'pixi.js'

import { deg_to_rad, type Point, type Size } from '#stage/geometry.ts'
import type { StageApp } from '#stage/stageApp.ts'

interface DropShadow {
  color: number
  alpha: number
  blur: number
  distance: number
  /** In degrees: 0 to the right, 90 below. */
  angle: number
}

/** Only WebGL can draw it. */
export function setDropShadow(node: Container, app: StageApp, shadow: DropShadow | undefined) {
  node.filters = shadow && app.is_webgl() ? [makeDropShadow(shadow)] : []
}

/** For several nodes that share it. */
export function makeDropShadow(shadow: DropShadow): DropShadowFilter {
  const { color, alpha, blur, distance, angle } = shadow
  const offset = offsetOf(distance, angle)
  const filter = new DropShadowFilter({ color, alpha, blur, offset })
  filter.resolution = 'inherit'
  return filter
}

/** Right below, without a blur. */
const BOX_SHADOW = { color: 0x000000, alpha: 0.15, distance: 3 }

/** What the box that is drawn next casts: a filter would draw the whole dialog again and again. */
export function drawBoxShadow(
  shape: Graphics,
  app: StageApp,
  { width, height }: Size,
  radius: number,
  { color, alpha, distance } = BOX_SHADOW,
): void {
  if (!app.is_webgl()) return
  const { x, y } = offsetOf(distance, 45)
  shape.roundRect(x, y, width, height, radius).fill({ color, alpha })
}

function offsetOf(distance: number, angle: number): Point {
  const direction = deg_to_rad(angle)
  return { x: distance * Math.cos(direction), y: distance * Math.sin(direction) }
}
