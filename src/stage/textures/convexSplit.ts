/*
 * Cuts a polygon into smaller ones by recursion: each round drops the corners on straight runs,
 * looks for one that bends inwards, cuts from it to another corner and treats both halves alike.
 * The winding, read from the sign of the area, tells both searches which turn means inwards.
 * Finished polygons are appended to the caller's array and share their point objects with the
 * input, which itself stays unchanged.
 */
import type { Point } from '../geometry.ts'

/** Where a point lies as seen along a way: on one of its sides, or in line with it. */
const Turn = { ONE: 1, OTHER: 2, BETWEEN: 3, IN_LINE: 4 } as const
type Turn = (typeof Turn)[keyof typeof Turn]

/**
 * Serves for angles in radians as well as for slopes.
 */
const NEARLY_EQUAL = 0.001

/** Appends convex polygons that together cover the given one. */
export function split_convex(points: readonly Point[], output: Point[][]): void {
  const polygon = withoutCollinear(points)
  if (!polygon.length) return
  const turnsOther = turnsMostlyOther(polygon)
  const reflex = findReflex(polygon, turnsOther)
  const opposite = reflex === undefined ? undefined : findDiagonal(polygon, reflex, turnsOther)
  // Without a usable cut the polygon is passed on whole.
  if (reflex === undefined || opposite === undefined) {
    output.push(polygon)
    return
  }
  const low = Math.min(reflex, opposite)
  const high = Math.max(reflex, opposite)
  // Both halves keep the winding and both ends of the cut. With six corners and a cut between 1
  // and 4 they are 2, 3, 4, 1 and 0, 1, 4, 5. Since findDiagonal skips neighbours, each half has
  // fewer corners than the whole, so the recursion ends.
  split_convex([...polygon.slice(low + 1, high + 1), polygon[low]!], output)
  split_convex([...polygon.slice(0, low + 1), ...polygon.slice(high)], output)
}

function segments_intersect(a: Point, b: Point, c: Point, d: Point): boolean {
  // A shared end counts as a crossing, so crossesEdge has to leave out the edges that meet the
  // cut's own ends.
  if (isSame(a, c) || isSame(a, d) || isSame(b, c) || isSame(b, d)) return true
  const [a1, b1, c1] = lineThrough(a, b)
  const [a2, b2, c2] = lineThrough(c, d)
  const determinant = a2 * b1 - a1 * b2
  // Parallel lines have no single crossing to compute; here an end of the second segment that lies
  // on the first decides.
  if (determinant === 0) return turnOf(a, b, c) === Turn.BETWEEN || turnOf(a, b, d) === Turn.BETWEEN
  const crossing = {
    x: (b2 * c1 - b1 * c2) / determinant,
    y: (a1 * c2 - a2 * c1) / determinant,
  }
  return isInBox(crossing, a, b) && isInBox(crossing, c, d)
}

const isSame = (a: Point, b: Point) => a.x === b.x && a.y === b.y

/**
 * The factors of a * x + b * y + c = 0, which holds for both points.
 */
const lineThrough = (a: Point, b: Point): [number, number, number] => [
  b.y - a.y,
  a.x - b.x,
  b.x * a.y - a.x * b.y,
]

const isInBox = (point: Point, a: Point, b: Point) =>
  point.x >= Math.min(a.x, b.x) &&
  point.x <= Math.max(a.x, b.x) &&
  point.y >= Math.min(a.y, b.y) &&
  point.y <= Math.max(a.y, b.y)

/** The direction of b as seen from a, from 0 to a whole turn. */
function directionOf(a: Point, b: Point): number {
  // The arc cosine covers only half a turn, so a smaller y selects the other half: from (0, 0) to
  // (0, -1) it gives a quarter turn, which becomes three quarters. The points must differ, or 0 /
  // 0 makes the result NaN.
  const angle = Math.acos((b.x - a.x) / Math.hypot(b.x - a.x, b.y - a.y))
  return b.y >= a.y ? angle : 2 * Math.PI - angle
}

function turnOf(a: Point, b: Point, c: Point): Turn {
  const way = directionOf(a, b)
  const aside = directionOf(a, c)
  const difference = way - aside
  if (Math.abs(difference) < NEARLY_EQUAL || Math.abs(difference - Math.PI) < NEARLY_EQUAL) {
    return isInBox(c, a, b) ? Turn.BETWEEN : Turn.IN_LINE
  }
  // Directions jump from a whole turn back to 0, hence the second test in each line. From (0, 0)
  // by (1, 0) to (1, 1), way is 0 and aside an eighth of a turn, which gives OTHER.
  if (way <= Math.PI) return aside < way || aside - way > Math.PI ? Turn.ONE : Turn.OTHER
  return aside > way || way - aside > Math.PI ? Turn.OTHER : Turn.ONE
}

function angleAt(corner: Point, a: Point, c: Point): number {
  const difference = Math.abs(directionOf(corner, a) - directionOf(corner, c))
  return difference > Math.PI ? 2 * Math.PI - difference : difference
}

/**
 * Compares the slopes before and after each corner and keeps the corner where they differ. The
 * result starts with the last point, so indices shift but the winding stays. Two points leave
 * nothing, as the way back has the same slope.
 */
function withoutCollinear(points: readonly Point[]): Point[] {
  const last = points[points.length - 1]
  const first = points[0]
  if (!first || !last) return []
  const result = [last]
  const closing = slopeOf(last, first)
  let running = closing
  for (let index = 1; index < points.length; index++) {
    const corner = points[index - 1]!
    const slope = slopeOf(corner, points[index]!)
    if (isSameSlope(slope, running)) continue
    result.push(corner)
    running = slope
  }
  const ending = slopeOf(points[points.length - 2] ?? last, last)
  // The last point was put in before its own slopes could be compared.
  if (isSameSlope(closing, ending)) result.shift()
  return result
}

const slopeOf = (a: Point, b: Point) => (a.x === b.x ? Infinity : (b.y - a.y) / (b.x - a.x))

/**
 * Two vertical edges need the exact comparison, because Infinity - Infinity is NaN.
 */
const isSameSlope = (a: number, b: number) => a === b || Math.abs(a - b) < NEARLY_EQUAL

const cornerAt = (polygon: readonly Point[], index: number) =>
  polygon[(index + polygon.length) % polygon.length]!

const turnAt = (polygon: readonly Point[], index: number) =>
  turnOf(cornerAt(polygon, index), cornerAt(polygon, index + 1), cornerAt(polygon, index + 2))

/** The sign of the area tells. To count corners won't do: most corners of a star may bend inwards. */
function turnsMostlyOther(polygon: readonly Point[]): boolean {
  const area = polygon.reduce((sum, { x, y }, index) => {
    const next = cornerAt(polygon, index + 1)
    return sum + x * next.y - next.x * y
  }, 0)
  return area > 0
}

/** The first corner that bends inwards. */
function findReflex(polygon: readonly Point[], turnsOther: boolean): number | undefined {
  const inwards = turnsOther ? Turn.ONE : Turn.OTHER
  const before = polygon.findIndex((_, index) => turnAt(polygon, index) === inwards)
  // turnAt judges the corner after its index.
  return before < 0 ? undefined : (before + 1) % polygon.length
}

/** The corner to cut to: the cut that halves the reflex corner best and crosses no edge. */
function findDiagonal(
  polygon: readonly Point[],
  reflex: number,
  turnsOther: boolean,
): number | undefined {
  const count = polygon.length
  const corner = polygon[reflex]!
  const before = (reflex - 1 + count) % count
  const after = (reflex + 1) % count
  const previous = polygon[before]!
  // angleAt measures at most half a turn, which at a reflex corner is the outer angle. In the
  // notch of an L it is 90 degrees, so 270 lie inside and the ideal cut stands at 135.
  const target = (2 * Math.PI - angleAt(corner, previous, polygon[after]!)) / 2
  const side = turnsOther ? Turn.OTHER : Turn.ONE
  let best: number | undefined
  let bestScore = 100
  for (let index = 0; index < count; index++) {
    if (index === before || index === reflex || index === after) continue
    const candidate = polygon[index]!
    const turn = turnOf(previous, corner, candidate)
    if (turn !== side && turn !== Turn.IN_LINE) continue
    const score = Math.abs(angleAt(corner, previous, candidate) - target)
    // The edges are walked only for a candidate that would win; on equal scores the earlier one
    // stays.
    if (score < bestScore && !crossesEdge(polygon, reflex, index)) {
      best = index
      bestScore = score
    }
  }
  return best
}

function crossesEdge(polygon: readonly Point[], from: number, to: number): boolean {
  const count = polygon.length
  const isBeside = (index: number, centre: number) => {
    const distance = (index - centre + count) % count
    return distance <= 1 || distance === count - 1
  }
  return polygon.some((point, index) => {
    const next = (index + 1) % count
    if (isBeside(index, from) && isBeside(next, from)) return false
    if (isBeside(index, to) && isBeside(next, to)) return false
    return segments_intersect(polygon[from]!, polygon[to]!, point, polygon[next]!)
  })
}
