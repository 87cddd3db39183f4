import type { Point } from '../geometry.ts'

type PointPair = readonly [from: Point, to: Point]

/** The one map x' = a x + b y + c, y' = d x + e y + f that takes three points to three others. */
export class AffineTransform {
  readonly a: number
  readonly b: number
  readonly c: number
  readonly d: number
  readonly e: number
  readonly f: number

  constructor(...pairs: [PointPair, PointPair, PointPair]) {
    const [[p0, q0], [p1, q1], [p2, q2]] = pairs
    this.a = this.solve_a(p0.x, p0.y, q0.x, p1.x, p1.y, q1.x, p2.x, p2.y, q2.x)
    this.b = this.solve_b(p0.x, p0.y, q0.x, p1.x, p1.y, q1.x, p2.x, p2.y, q2.x)
    this.c = this.solve_c(p0.x, p0.y, q0.x, p1.x, p1.y, q1.x, this.a, this.b)
    this.d = this.solve_a(p0.x, p0.y, q0.y, p1.x, p1.y, q1.y, p2.x, p2.y, q2.y)
    this.e = this.solve_b(p0.x, p0.y, q0.y, p1.x, p1.y, q1.y, p2.x, p2.y, q2.y)
    this.f = this.solve_c(p0.x, p0.y, q0.y, p1.x, p1.y, q1.y, this.d, this.e)
  }

  // Each u is what a coordinate becomes at the point (x, y).
  // oxfmt-ignore
  solve_a(x0: number, y0: number, u0: number, x1: number, y1: number, u1: number, x2: number, y2: number, u2: number): number {
    return ((u0 - u1) * (y1 - y2) - (u1 - u2) * (y0 - y1)) / ((x0 - x1) * (y1 - y2) - (x1 - x2) * (y0 - y1))
  }

  // oxfmt-ignore
  solve_b(x0: number, y0: number, u0: number, x1: number, y1: number, u1: number, x2: number, y2: number, u2: number): number {
    return ((u0 - u1) * (x1 - x2) - (u1 - u2) * (x0 - x1)) / ((y0 - y1) * (x1 - x2) - (y1 - y2) * (x0 - x1))
  }

  // oxfmt-ignore
  solve_c(x0: number, y0: number, u0: number, x1: number, y1: number, u1: number, a: number, b: number): number {
    return (u0 + u1 - a * (x0 + x1) - b * (y0 + y1)) / 2
  }

  /** To whole numbers. */
  transform({ x, y }: Point): Point {
    return {
      x: Math.round(this.a * x + this.b * y + this.c),
      y: Math.round(this.d * x + this.e * y + this.f),
    }
  }
}
