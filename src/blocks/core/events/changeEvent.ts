import type { WorkspaceElement } from '../../blocks/workspaceElement.ts'
import type { CommentJson, WorkspaceJson } from '../workspaceJson.ts'
import { BlockEvent } from './blockEvent.ts'

export interface ChangeEventOptions {
  block: WorkspaceElement
  old_value: unknown
  new_value: unknown
  /** Of the field or input that changed. */
  name?: string | undefined
}

export interface ChangeEvent {
  get_name(): string | undefined
  get_new_value(): unknown
  get_old_value(): unknown
  update_new_value(value: unknown): void
  get_new_comment(): CommentJson | undefined
  get_new_json(): WorkspaceJson | undefined
}
export class ChangeEvent extends BlockEvent {
  readonly type = 'change'
  readonly element: string
  _data: ChangeEventOptions

  constructor(element: string, options: ChangeEventOptions) {
    super(options.block)
    this.element = element
    this._data = options
  }
}
