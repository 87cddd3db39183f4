// Angles are radians. Points of the stage have y up, those of the renderer y down; both start
// at the middle of the view.

export interface Point {
  x: number
  y: number
}

export interface Size {
  width: number
  height: number
}

/** An upright box in the renderer's coordinates. */
export interface BoundsVertices {
  min_x: number
  max_x: number
  min_y: number
  max_y: number
}

/** How a node is placed: x' = a x + c y + tx, y' = b x + d y + ty. */
export interface Transform {
  a: number
  b: number
  c: number
  d: number
  tx: number
  ty: number
}

export const clamp_range = (min: number, max: number, value: number): number =>
  Math.min(Math.max(value, min), max)

export const deg_to_rad = (degrees: number): number => (degrees * Math.PI) / 180

export const rad_to_deg = (radians: number): number => (radians * 180) / Math.PI

/** The same direction above -π and up to π: a half turn reads π, whichever way it was reached. */
export function normalize_angle(angle: number): number {
  const rest = angle % (2 * Math.PI)
  if (Math.abs(Math.abs(rest) - Math.PI) < 1e-9) return Math.PI
  if (rest > Math.PI) return rest - 2 * Math.PI
  return rest < -Math.PI ? rest + 2 * Math.PI : rest
}

export const vector_angle = (dx: number, dy: number): number => Math.atan2(dy, dx)

/** Turns from the x axis towards the y axis. */
export function rotate_point(point: Point, centre: Point, angle: number): Point {
  const cos = Math.cos(angle)
  const sin = Math.sin(angle)
  const dx = point.x - centre.x
  const dy = point.y - centre.y
  return { x: centre.x + dx * cos - dy * sin, y: centre.y + dx * sin + dy * cos }
}

export const to_integer_point = ({ x, y }: Point): Point => ({
  x: Math.floor(x),
  y: Math.floor(y),
})

/** Whether the point lies in a rectangle around the origin, border included. */
export const is_in_view_rect = ({ x, y }: Point, { width, height }: Size): boolean =>
  Math.abs(x) <= width / 2 && Math.abs(y) <= height / 2

/** The factor at which the content just fits into the view. */
export function fit_scale(content: Size, view: Size): number {
  if (content.width <= 0 || content.height <= 0) return 1
  return Math.min(view.width / content.width, view.height / content.height)
}

export const apply_transform = (t: Transform, { x, y }: Point): Point => ({
  x: t.a * x + t.c * y + t.tx,
  y: t.b * x + t.d * y + t.ty,
})

/** Nothing when the transform flattens its picture to a line or a point. */
export function invert_transform({ a, b, c, d, tx, ty }: Transform): Transform | undefined {
  const determinant = a * d - b * c
  if (!determinant) return undefined
  return {
    a: d / determinant,
    b: -b / determinant,
    c: -c / determinant,
    d: a / determinant,
    tx: (c * ty - d * tx) / determinant,
    ty: (b * tx - a * ty) / determinant,
  }
}

/** The box around a picture of that size whose middle is the transform's origin. */
export function box_of(t: Transform, { width, height }: Size): BoundsVertices {
  const reachX = (Math.abs(t.a) * width + Math.abs(t.c) * height) / 2
  const reachY = (Math.abs(t.b) * width + Math.abs(t.d) * height) / 2
  return {
    min_x: t.tx - reachX,
    max_x: t.tx + reachX,
    min_y: t.ty - reachY,
    max_y: t.ty + reachY,
  }
}
