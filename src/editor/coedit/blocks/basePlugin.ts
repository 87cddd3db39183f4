import type { JSONOp, JSONOpComponent } from 'ot-json1'

import type { BaseEvent, ChangeEvent, CreateEvent, DeleteEvent, MoveEvent } from '#blocks/tamber.ts'

import type { OpComponentItem, PathAnalysis } from './blockPaths.ts'

/** Events that change the program. */
export type ElementEvent = ChangeEvent | CreateEvent | DeleteEvent | MoveEvent

const ELEMENT_EVENTS = ['create', 'delete', 'move', 'change']
export const is_element_event = (event: BaseEvent): event is ElementEvent =>
  ELEMENT_EVENTS.includes(event.type)

/** A component of an operation, and what it does. */
export interface AnalyzedOp extends PathAnalysis {
  operation: JSONOpComponent
}

/** Takes part on both ways, by side effects alone: `after_analyze_op` decides, and that is all. */
export class BasePlugin {
  /** May change the list. An exception drops the group. */
  before_handle_event_group(_events: ElementEvent[]): void {}
  before_handle_single_event(_event: ElementEvent): void {}
  /** An exception refuses the operation: the screen is loaded anew. */
  before_apply_op_to_doc(_op: JSONOp): void {}
  after_apply_op_to_doc(_op: JSONOp): void {}

  before_decompose_and_sort_op(_op: JSONOp): void {}
  before_analyze_op(_item: OpComponentItem): void {}
  /** Gets the ids of all elements that the operation names. False keeps it from the screen. */
  after_analyze_op(_affected_ids: readonly string[]): boolean {
    return true
  }
  before_generate_event(_op: AnalyzedOp): void {}
  after_transform_op_to_event(_op: JSONOp): void {}
}
