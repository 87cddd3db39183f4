import { DeleteArea } from '../enumerations.ts'
import type { Rect } from '../util/rect.ts'
import type { WorkspaceSvg } from './workspaceSvg.ts'

const has_delete_areas = ({ options }: WorkspaceSvg) => options.delete_area !== 'none'

/** Measures once where blocks are dropped to delete them: a drag asks at each move. */
export function record_delete_areas(workspace: WorkspaceSvg): void {
  const { flyout_, toolbox_ } = workspace
  workspace.is_flyout_rect_dirty_ = true
  workspace.delete_area_toolbox = has_delete_areas(workspace)
    ? (flyout_ ?? toolbox_)?.get_client_rect()
    : undefined
}

export function get_delete_area_flyout(workspace: WorkspaceSvg): Rect | undefined {
  if (workspace.is_flyout_rect_dirty_) {
    const flyout = has_delete_areas(workspace) ? workspace.get_flyout() : undefined
    workspace.delete_area_flyout = flyout?.is_visible() ? flyout.get_client_rect() : undefined
    workspace.is_flyout_rect_dirty_ = false
  }
  return workspace.delete_area_flyout
}

export function is_delete_area(
  workspace: WorkspaceSvg,
  { clientX, clientY }: MouseEvent,
): DeleteArea {
  const areas = [workspace.delete_area_toolbox, get_delete_area_flyout(workspace)]
  return areas.some((area) => area?.contains([clientX, clientY]))
    ? DeleteArea.DELETE_AREA_TOOLBOX
    : DeleteArea.DELETE_AREA_NONE
}
