import type { BoundsVertices, Size } from './geometry.ts'
import { type EdgeRelation, StageEdge } from './stageTypes.ts'

const ANY_EDGE = StageEdge.RIGHT | StageEdge.LEFT | StageEdge.TOP | StageEdge.BOTTOM

/** The edges that the box reaches or, with "overstep", lies wholly beyond. */
export function check_relation_by_vertices(
  { min_x, max_x, min_y, max_y }: BoundsVertices,
  relation: EdgeRelation,
  { width, height }: Size,
): number {
  const isCollision = relation === 'collision'
  return (
    ((isCollision ? max_x : min_x) >= width / 2 ? StageEdge.RIGHT : 0) |
    ((isCollision ? min_x : max_x) <= -width / 2 ? StageEdge.LEFT : 0) |
    ((isCollision ? min_y : max_y) <= -height / 2 ? StageEdge.TOP : 0) |
    ((isCollision ? max_y : min_y) >= height / 2 ? StageEdge.BOTTOM : 0)
  )
}

/** Edge 0 or none stands for any. */
export const contains_edge = (edges: number, edge?: number): boolean =>
  (edges & (edge || ANY_EDGE)) !== 0
