import { get_outer_block } from '../core/blockRules.ts'
import { MoveEvent } from '../core/events/moveEvent.ts'
import type { WorkspaceSvg } from '../core/workspace/workspaceSvg.ts'
import { redraw_comment_stack } from '../interaction/comments/commentStack.ts'

/** One icon stands for all comments of a statement: values that come or go change it. */
export function redraw_comment_icons(workspace: WorkspaceSvg): void {
  workspace.add_change_listener((event) => {
    if (!(event instanceof MoveEvent)) return
    const block = workspace.get_block_by_id(event.get_block_id() ?? '')
    if (!block) return
    const old_parent = workspace.get_block_by_id(event.old_parent_id ?? '')
    if (old_parent) {
      redraw_comment_stack(block)
      redraw_comment_stack(get_outer_block(old_parent))
    }
    if (event.new_parent_id) redraw_comment_stack(get_outer_block(block))
  })
}
