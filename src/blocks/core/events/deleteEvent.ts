import type { WorkspaceElement } from '../../blocks/workspaceElement.ts'
import { BlockEvent } from './blockEvent.ts'

export class DeleteEvent extends BlockEvent {
  readonly type = 'delete'

  constructor({ block }: { block: WorkspaceElement }) {
    super(block)
  }
}
