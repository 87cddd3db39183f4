import type { JSONOp } from 'ot-json1'

import type { I, MoveEvent, vec2 } from '#blocks/tamber.ts'

import { composeAll } from '../changes.ts'
import type { ElementEvent } from './basePlugin.ts'
import { attempt, inSequence, removeAt, setAt } from './screenOperations.ts'
import { delete_shadow, respawn_shadow } from './shadowOperations.ts'

/** The others of its group tell whether an input changes hands, or gets its shadow block back. */
export function generate_move_event_op(
  json: I.WorkspaceJson,
  events: readonly ElementEvent[],
  index: number,
): JSONOp {
  const event = events[index] as MoveEvent
  const id = event.get_block_id()
  const [from, to] = [event.get_old_loc(), event.get_new_loc()]
  if (json.comments[id]) return generate_move_op(json, 'comments', id, to.coordinate)

  const { parent_id: old_parent, input_name: old_input } = from
  const { parent_id: new_parent, input_name: new_input } = to
  return inSequence(
    json,
    (now) => {
      if (old_parent === undefined) return null
      const isTaken = events.slice(index + 1).some((later) => takes(later, old_parent, old_input))
      return generate_disconnect_op(now, id, old_parent, isTaken ? undefined : old_input)
    },
    (now) => (to.coordinate ? generate_move_op(now, 'blocks', id, to.coordinate) : null),
    (now) => {
      if (new_parent === undefined) return null
      const wasLeft = events
        .slice(0, index)
        .some((earlier) => leaves(earlier, new_parent, new_input))
      return generate_connect_op(now, id, new_parent, new_input, !wasLeft)
    },
  )
}

function takes(event: ElementEvent, parent: string, input?: string): boolean {
  if (event.type === 'change') return event.element === 'mutation' && event._block_id === parent
  if (event.type !== 'move') return false
  const { parent_id, input_name } = event.get_new_loc()
  return parent_id === parent && input_name === input
}

function leaves(event: ElementEvent, parent: string, input?: string): boolean {
  if (event.type !== 'move') return false
  const { parent_id, input_name } = event.get_old_loc()
  return parent_id === parent && input_name === input
}

const generate_move_op = (
  json: I.WorkspaceJson,
  target: 'blocks' | 'comments',
  id: string,
  place: vec2.Vec2 | undefined,
): JSONOp =>
  attempt('Generating Move Op', () => {
    if (!place) throw new Error(`Invalid move data on element ${id}`)
    return setAt(json, [target, id, 'location'], place)
  })

/** With an input name the input gets its shadow block back. */
const generate_disconnect_op = (
  json: I.WorkspaceJson,
  child: string,
  parent: string,
  input_name: string | undefined,
): JSONOp =>
  attempt('Generating Disconnect Op', () => {
    const links = json.connections[parent] ?? {}
    const own = links[child]
    if (!own) throw new Error(`Cannot find old connection between block ${parent} and ${child}`)
    const rivals = Object.keys(links).filter((id) => is_same_place(links[id]!, own))
    return inSequence(
      json,
      (now) => setAt(now, ['blocks', child, 'parent_id'], null),
      (now) => composeAll(rivals.map((id) => removeAt(now, ['connections', parent, id]))),
      (now) => (input_name === undefined ? null : respawn_shadow(now, parent, input_name)),
    )
  })

const is_same_place = (one: I.ConnectionJson, other: I.ConnectionJson) =>
  one.type === 'next' || other.type === 'next'
    ? one.type === other.type
    : one.input_name === other.input_name

const generate_connect_op = (
  json: I.WorkspaceJson,
  child: string,
  parent: string,
  input_name: string | undefined,
  replaces_shadow: boolean,
): JSONOp =>
  attempt('Generating Connect Op', () => {
    const template = input_name !== undefined && json.blocks[parent]?.shadows[input_name]
    const input_type = template ? 'value' : 'statement'
    const link =
      input_name === undefined ? { type: 'next' } : { type: 'input', input_type, input_name }
    return inSequence(
      json,
      (now) => (template && replaces_shadow ? delete_shadow(now, parent, input_name) : null),
      (now) => setAt(now, ['blocks', child, 'parent_id'], parent),
      (now) => setAt(now, ['connections', parent, child], link),
    )
  })
