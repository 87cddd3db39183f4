import 'pixi.js/filters'
import type { Container } from 'pixi.js'
import { DropShadowFilter } from 'pixi-filters/drop-shadow'

import { deg_to_rad } from '#stage/geometry.ts'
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
  node.filters = shadow && app.is_webgl() ? [filterOf(shadow)] : []
}

function filterOf({ color, alpha, blur, distance, angle }: DropShadow): DropShadowFilter {
  const direction = deg_to_rad(angle)
  const offset = { x: distance * Math.cos(direction), y: distance * Math.sin(direction) }
  const filter = new DropShadowFilter({ color, alpha, blur, offset })
  filter.resolution = 'inherit'
  return filter
}
