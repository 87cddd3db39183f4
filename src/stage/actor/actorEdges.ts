import { check_relation_by_vertices, contains_edge } from '../edges.ts'
import { type EdgeRelation, StageEdge } from '../stageTypes.ts'
import type { Actor } from './actor.ts'
import { boxOf, get_actor_center } from './actorPlacement.ts'

/** How far a bounce takes the actor back inside. */
const BOUNCE_MARGIN = 10

/** Asks for closer boxes only while the wider one leaves it open. */
export function checkRelationWithEdge(
  actor: Actor,
  relation: EdgeRelation,
  edge?: number,
): boolean {
  if (relation !== 'collision' && relation !== 'overstep') return false
  const view = actor.app.get_app_view_size()
  const isOverstep = relation === 'overstep'
  const test = (box: ReturnType<typeof boxOf>) =>
    contains_edge(check_relation_by_vertices(box, relation, view), edge)
  // Beyond the edge with its whole picture, or not even at the edge with it: no need to look closer.
  if (test(boxOf(actor)) === isOverstep) return isOverstep
  const outline = actor.pixel_detector.get_texture_bounds_points_vertices()
  if (!outline) return false
  const answer = test(outline)
  if (answer !== isOverstep) return answer
  const inside = actor.pixel_detector.get_texture_internal_points_vertices()
  return inside ? test(inside) : answer
}

export function bounceIfCollisionWithEdge(actor: Actor): void {
  const view = actor.app.get_app_view_size()
  if (!check_relation_by_vertices(boxOf(actor), 'collision', view)) return
  // Small pictures have no inner points.
  const findBox = () =>
    actor.pixel_detector.get_texture_internal_points_vertices() ??
    actor.pixel_detector.get_texture_bounds_points_vertices()
  const touching = findBox()
  const edges = touching && check_relation_by_vertices(touching, 'collision', view)
  if (!edges) return
  const { position } = actor.sprite
  const centre = get_actor_center(actor, position)
  turnFromEdges(actor, edges)
  // The turn is about the pivot; the picture's middle stays where it was.
  const turned = get_actor_center(actor, position)
  let x = position.x + centre.x - turned.x
  let y = position.y + centre.y - turned.y
  const { min_x, max_x, min_y, max_y } = findBox() ?? touching
  const right = max_x + x - position.x
  const left = min_x + x - position.x
  const top = min_y + y - position.y
  const bottom = max_y + y - position.y
  if (edges & StageEdge.LEFT) x += BOUNCE_MARGIN - view.width / 2 - left
  else if (edges & StageEdge.RIGHT) x += view.width / 2 - BOUNCE_MARGIN - right
  if (edges & StageEdge.BOTTOM) y += view.height / 2 - BOUNCE_MARGIN - bottom
  else if (edges & StageEdge.TOP) y += BOUNCE_MARGIN - view.height / 2 - top
  actor.set_pixi_position(x, y)
}

/** An actor that is on its way back already keeps its direction. */
function turnFromEdges(actor: Actor, edges: number): void {
  let x = Math.cos(actor.rotation_value)
  let y = Math.sin(actor.rotation_value)
  if (edges & StageEdge.RIGHT) x = -Math.abs(x)
  if (edges & StageEdge.LEFT) x = Math.abs(x)
  if (edges & StageEdge.TOP) y = -Math.abs(y)
  if (edges & StageEdge.BOTTOM) y = Math.abs(y)
  const direction = Math.atan2(y, x)
  if ((actor.rotation_value - direction) % (2 * Math.PI)) actor.set_rotation(direction)
}
