import type { JSONOp } from 'ot-json1'

import { type BaseEvent, type GroupEvent, I, Tamber } from '#blocks/tamber.ts'
import { getEditorWorkspace } from '#editor/blocklang/workspaces/editorWorkspace.ts'

import { composeAll } from '../changes.ts'
import { type BasePlugin, type ElementEvent, is_element_event } from './basePlugin.ts'
import { generate_change_event_op } from './changeOperations.ts'
import { loadScreen } from './compareScreen.ts'
import { generate_create_op, generate_delete_op } from './fragmentOperations.ts'
import { generate_move_event_op } from './moveOperations.ts'
import { applyTo, attempt, logFailure } from './screenOperations.ts'

/** Tells the others what happens on the page's workspace: one operation for each group of events. */
export class TransformToOp {
  current_event_group = ''
  cached_events: ElementEvent[] = []
  readonly plugins = new Set<BasePlugin>()
  private readonly get_current_ws_json: () => I.WorkspaceJson
  private readonly generate_op_callback: (ops: JSONOp[]) => void

  constructor(
    get_current_ws_json: () => I.WorkspaceJson,
    generate_op_callback: (ops: JSONOp[]) => void,
  ) {
    this.get_current_ws_json = get_current_ws_json
    this.generate_op_callback = generate_op_callback
  }

  register_plugins(plugins: readonly BasePlugin[]): void {
    for (const plugin of plugins) this.plugins.add(plugin)
  }

  /** Before all other listeners: they change more in reply. */
  start(): void {
    this.stop()
    getEditorWorkspace()?.add_change_listener(this.event_listener, false)
  }
  stop(): void {
    getEditorWorkspace()?.remove_change_listener(this.event_listener)
  }
  reset(): void {
    this.current_event_group = ''
    this.cached_events = []
  }
  /** Shows what the document has, in the place of what it has refused. */
  refresh(): void {
    this.reset()
    loadScreen()
  }

  readonly event_listener = (event: BaseEvent): void => {
    if (!Tamber.events.is_listener_enabled()) return
    if (is_element_event(event)) this.take(event)
    else if (is_group_event(event)) this.follow_group(event)
  }

  private take(event: ElementEvent): void {
    const { _group: group } = event
    const { current_event_group: open } = this
    if (group === '') {
      const op = this.handle_single_event(this.get_current_ws_json(), [event], 0)
      if (op) this.apply_op_to_doc(op)
    } else if (group === open || open === Tamber.events.get_group()) {
      // Undo may count a block that is pushed away late among the newest step.
      this.cached_events.push(event)
    } else {
      const text = JSON.stringify(event.serialize())
      logFailure(
        'Receiving Block Event',
        `Receive event ${text} when group ${open} is not finished. This event would be ignored. `,
      )
    }
  }

  private follow_group({ type, _group: group }: GroupEvent): void {
    const { current_event_group: open, cached_events } = this
    const isOther = group !== open && cached_events.length > 0
    const both = `while current processing group is ${open}. Cached events is going to be handled and both group are going to be closed. `
    switch (type) {
      case I.GroupEventType.GroupStart:
        if (open && cached_events.length > 0) {
          const text = `Starting a new event group before existing group ${open} closes. `
          warn('Receiving GroupStart', text)
          this.handle_event_group()
        }
        this.current_event_group = group
        break
      case I.GroupEventType.GroupEnd:
        if (isOther) warn('Receiving GroupEnd', `Ending group ${group} ${both}`)
        this.current_event_group = ''
        this.handle_event_group()
        break
      case I.GroupEventType.GroupCancel:
        if (isOther) {
          warn('Receiving GroupCancel', `Canceling group ${group} ${both}`)
          this.handle_event_group()
        }
        this.reset()
        break
    }
  }

  handle_event_group(): void {
    try {
      for (const plugin of this.plugins) plugin.before_handle_event_group(this.cached_events)
    } catch (error) {
      logFailure('Before handle event group', error)
      return
    }
    const merged = Tamber.events.filter(this.cached_events, true) as ElementEvent[]
    const events = filter_events(merged)
    this.cached_events = []
    let op: JSONOp
    try {
      op = this.convert(events)
    } catch (error) {
      logFailure('Generating group op', error)
      this.refresh()
      return
    }
    this.apply_op_to_doc(op)
  }

  /** Each event finds the blocks as those before it have left them. */
  private convert(events: readonly ElementEvent[]): JSONOp {
    let json = this.get_current_ws_json()
    const ops = events.map((_, index) => {
      const op = this.handle_single_event(json, events, index)
      json = applyTo(json, op)
      return op
    })
    return composeAll(ops)
  }

  handle_single_event(
    json: I.WorkspaceJson,
    events: readonly ElementEvent[],
    index: number,
  ): JSONOp {
    const event = events[index]!
    try {
      for (const plugin of this.plugins) plugin.before_handle_single_event(event)
    } catch (error) {
      logFailure('Before handle single event', error)
      return null
    }
    switch (event.type) {
      case 'create':
        return generate_create_op(json, event.get_element_json())
      case 'delete':
        return generate_delete_op(json, event.ids)
      case 'move':
        return attempt('Generating Move Event Op', () =>
          generate_move_event_op(json, events, index),
        )
      case 'change':
        return generate_change_event_op(json, event)
    }
  }

  apply_op_to_doc(op: JSONOp): void {
    let stage = 'Before apply op to doc'
    try {
      for (const plugin of this.plugins) plugin.before_apply_op_to_doc(op)
      stage = 'Applying op to doc'
      this.generate_op_callback([op])
    } catch (error) {
      logFailure(stage, error)
      this.refresh()
      return
    }
    try {
      for (const plugin of this.plugins) plugin.after_apply_op_to_doc(op)
    } catch (error) {
      logFailure('After apply op to doc', error)
    }
  }
}

const is_group_event = (event: BaseEvent): event is GroupEvent =>
  Object.values(I.GroupEventType).some((type) => type === event.type)

const warn = (stage: string, text: string) =>
  console.warn(`Warn when transform to op [${stage}]: `, text)

/** Without blocks that have come and gone, and all that happened between. */
export function filter_events(events: readonly ElementEvent[]): ElementEvent[] {
  const kept: ElementEvent[] = []
  for (const event of events) {
    const id = event.get_block_id()
    const created = kept.findIndex((each) => each.type === 'create' && each._block_id === id)
    if (event.type === 'create' && created >= 0) {
      console.error(`create the same block ${id} multi times.`)
      return []
    }
    if (event.type === 'delete' && created >= 0) kept.length = created
    else kept.push(event)
  }
  return kept
}
