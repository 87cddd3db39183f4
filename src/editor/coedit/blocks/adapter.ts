import type { JSONOp } from 'ot-json1'

import type { I } from '#blocks/tamber.ts'

import type { BasePlugin } from './basePlugin.ts'
import { TransformToOp } from './eventsToOperation.ts'
import { TransformToIde } from './replay.ts'

/** Ties the blocks on the page to a document that several people edit. */
export class OTAdapter {
  readonly transform_to_op: TransformToOp
  readonly transform_to_ide: TransformToIde
  /** A workspace that is made meanwhile has to be followed, too: then start again. */
  is_started = false

  constructor(get_ws_json: () => I.WorkspaceJson, apply_ops: (ops: JSONOp[]) => void) {
    this.transform_to_op = new TransformToOp(get_ws_json, apply_ops)
    this.transform_to_ide = new TransformToIde(get_ws_json)
  }

  register_plugins(plugins: readonly BasePlugin[]): void {
    this.transform_to_op.register_plugins(plugins)
    this.transform_to_ide.register_plugins(plugins)
  }
  start(): void {
    this.is_started = true
    this.transform_to_op.start()
  }
  stop(): void {
    this.is_started = false
    this.transform_to_op.stop()
  }
  reset(): void {
    this.transform_to_op.reset()
  }
  decompose_and_transform_op(op: JSONOp, done?: JSONOp): void {
    this.transform_to_ide.decompose_and_transform_op(op, done)
  }
}
