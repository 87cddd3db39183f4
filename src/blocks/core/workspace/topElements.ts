import { BlockVisibility } from '../enumerations.ts'
import { to_radians } from '../util/numbers.ts'
import type { Vec2 } from '../util/vec2.ts'

interface TopElement {
  get_visibility(): BlockVisibility
  get_relative_to_surface_xy(): Vec2
}

/** A new list; in order one reads down, along lines that sink a little to the right. */
export function arrange<T extends TopElement>(
  { SCAN_ANGLE, RTL }: { SCAN_ANGLE: number; RTL: boolean },
  elements: readonly T[],
  ordered: boolean,
  only_visible: boolean,
): T[] {
  const shown = elements.filter(
    (element) => !only_visible || element.get_visibility() === BlockVisibility.VISIBLE,
  )
  if (!ordered) return shown
  const slope = Math.sin(to_radians(SCAN_ANGLE)) * (RTL ? -1 : 1)
  const lines = new Map(
    shown.map((element) => {
      const [x, y] = element.get_relative_to_surface_xy()
      return [element, y + slope * x]
    }),
  )
  return shown.sort((a, b) => lines.get(a)! - lines.get(b)!)
}
