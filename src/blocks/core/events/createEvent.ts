import type { WorkspaceElement } from '../../blocks/workspaceElement.ts'
import type { WorkspaceJson } from '../workspaceJson.ts'
import { BlockEvent } from './blockEvent.ts'

export interface CreateEventOptions {
  block: WorkspaceElement
  /** "flyout:click" and "flyout:drag" for blocks from the flyout. */
  source?: string
}

export interface CreateEvent {
  get_element_json(): WorkspaceJson
}
export class CreateEvent extends BlockEvent {
  readonly type = 'create'
  readonly source: string

  constructor({ block, source = 'other' }: CreateEventOptions) {
    super(block)
    this.source = source
  }
}
