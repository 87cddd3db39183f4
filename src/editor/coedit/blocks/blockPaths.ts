// What an operation on the blocks of one screen consists of: where its components act, and what they do.
import type { JSONOp, JSONOpComponent, Path } from 'ot-json1'

import { hasOwn } from '#base/values.ts'

import { type ComponentAtPath, listComponents } from '../operations.ts'

const Target_Type = { blocks: 0, connections: 1, comments: 2 } as const
const Field_Type = { shadows: 0, fields: 1 } as const

export const EventType = {
  CONNECT: 'connect',
  DISCONNECT: 'disconnect',
  CREATE_BLOCK: 'create_block',
  DELETE_BLOCK: 'delete_block',
  MOVE_BLOCK: 'move_block',
  COLLAPSE_BLOCK: 'collapse_block',
  DISABLE_BLOCK: 'disable_block',
  EDIT_BLOCK_FIELD: 'edit_block_field',
  EDIT_FIELD_EXTRA_ATTR: 'edit_field_extra_attr',
  SET_BLOCK_VISIBILITY: 'set_block_visibility',
  APPEND_SHADOW_INPUT: 'append_shadow_input',
  REMOVE_SHADOW_INPUT: 'remove_shadow_input',
  CREATE_COMMENT: 'create_comment',
  DELETE_COMMENT: 'delete_comment',
  MOVE_COMMENT: 'move_comment',
  COLLAPSE_COMMENT: 'collapse_comment',
  EDIT_COMMENT: 'edit_comment',
  CHANGE_COMMENT_COLOR: 'change_comment_color',
  RESIZE_COMMENT: 'resize_comment',
} as const
export type EventType = (typeof EventType)[keyof typeof EventType]

/** The end of a path. Below "connections" the property is the id of the child. */
export interface NormalizedPath {
  target_type: keyof typeof Target_Type
  target_id: string
  property?: string
  /** Of the field, or of the input whose shadow block is meant. */
  property_name?: string
  field_attr?: string
}

export interface PathAnalysis {
  event_type: EventType
  normalized_path: NormalizedPath
}

/** Picks take something away, drops bring something. */
export type Phase = 'pick' | 'drop'

export type OpComponentItem = ComponentAtPath

export interface DecomposedOp {
  pick_ops: OpComponentItem[]
  drop_ops: OpComponentItem[]
  edit_ops: OpComponentItem[]
}

const is_target = (key: unknown): key is keyof typeof Target_Type =>
  typeof key === 'string' && hasOwn(Target_Type, key)
const is_field_kind = (key: unknown) => typeof key === 'string' && hasOwn(Field_Type, key)
const are_texts = (keys: Path) => keys.every((key) => typeof key === 'string')

/** Only the end of the path counts: it may lead through the whole project or begin at the screen's blocks. */
function normalize_path(path: Path): NormalizedPath | undefined {
  const [second, third] = [path[path.length - 2], path[path.length - 3]]
  if (third === 'field_extra_attr') return read_tail(path, 5)
  if (is_field_kind(second)) return read_tail(path, 4)
  if (is_target(third)) return read_tail(path, 3)
  return is_target(second) ? read_tail(path, 2) : undefined
}

function read_tail(path: Path, length: number): NormalizedPath | undefined {
  const tail = path.slice(-length)
  // Only blocks have fields.
  const is_right = length > 3 ? tail[0] === 'blocks' : is_target(tail[0])
  if (tail.length < length || !are_texts(tail) || !is_right) {
    console.error(`Invalid op path: ${path.join()}`)
    return undefined
  }
  const [target_type, target_id, property, property_name, field_attr] = tail as string[]
  return {
    target_type,
    target_id,
    ...(length > 2 && { property }),
    ...(length > 3 && { property_name }),
    ...(length > 4 && { field_attr }),
  } as NormalizedPath
}

/** What an operation's component does at this path; nothing when blocks needn't follow it. */
export function analyze_path(phase: Phase, path: Path): PathAnalysis | undefined {
  const normalized_path = normalize_path(path)
  if (!normalized_path) {
    console.warn(`path ${path.join()} cannot be normalized`)
    return undefined
  }
  const event_type = (phase === 'pick' ? get_pick_type : get_drop_type)(normalized_path)
  return event_type && { event_type, normalized_path }
}

function get_pick_type(path: NormalizedPath): EventType | undefined {
  const { target_type, property, property_name, field_attr } = path
  if (property === undefined) {
    if (target_type === 'blocks') return EventType.DELETE_BLOCK
    return target_type === 'comments' ? EventType.DELETE_COMMENT : undefined
  }
  if (target_type === 'connections') return EventType.DISCONNECT
  const is_template = property === 'shadows' && property_name !== undefined && !field_attr
  return is_template ? EventType.REMOVE_SHADOW_INPUT : undefined
}

const BLOCK_PROPERTIES: Record<string, EventType | undefined> = {
  location: EventType.MOVE_BLOCK,
  collapsed: EventType.COLLAPSE_BLOCK,
  disabled: EventType.DISABLE_BLOCK,
  visible: EventType.SET_BLOCK_VISIBILITY,
}
const COMMENT_PROPERTIES: Record<string, EventType | undefined> = {
  location: EventType.MOVE_COMMENT,
  text: EventType.EDIT_COMMENT,
  pinned: EventType.COLLAPSE_COMMENT,
  color_theme: EventType.CHANGE_COMMENT_COLOR,
  size: EventType.RESIZE_COMMENT,
}

function get_drop_type(path: NormalizedPath): EventType | undefined {
  const { target_type, property, property_name, field_attr } = path
  if (field_attr !== undefined) return EventType.EDIT_FIELD_EXTRA_ATTR
  if (property_name !== undefined) {
    return property === 'fields' ? EventType.EDIT_BLOCK_FIELD : EventType.APPEND_SHADOW_INPUT
  }
  switch (target_type) {
    case 'blocks':
      return property === undefined ? EventType.CREATE_BLOCK : BLOCK_PROPERTIES[property]
    case 'comments':
      return property === undefined ? EventType.CREATE_COMMENT : COMMENT_PROPERTIES[property]
    case 'connections':
      return property === undefined ? undefined : EventType.CONNECT
  }
}

const is_pick_operation = (component: JSONOpComponent) => 'p' in component || 'r' in component
const is_drop_operation = (component: JSONOpComponent) => 'i' in component || 'd' in component
const is_edit_operation = (component: JSONOpComponent) => 'es' in component || 'ena' in component

/** In the order of the replay: links go before their blocks, and come after them. */
export function decompose_and_sort_op(op: JSONOp): DecomposedOp {
  const components = listComponents(op)
  const pick = (test: (component: JSONOpComponent) => boolean) =>
    components.filter((item) => test(item.op))
  return {
    pick_ops: sort(pick(is_pick_operation), ['connections', 'blocks', 'comments']),
    drop_ops: sort(pick(is_drop_operation), ['blocks', 'connections', 'comments']),
    edit_ops: pick(is_edit_operation),
  }
}

function sort(items: OpComponentItem[], order: NormalizedPath['target_type'][]) {
  const targets = new Map(items.map((item) => [item, normalize_path(item.path)?.target_type]))
  return order.flatMap((type) => items.filter((item) => targets.get(item) === type))
}
