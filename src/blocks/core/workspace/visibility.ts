import type { WorkspaceSvg } from './workspaceSvg.ts'

/** Shows or hides all that belongs to the workspace. */
export function set_visible(workspace: WorkspaceSvg, on: boolean): void {
  const { utils } = workspace
  workspace.get_scrollbar()?.set_container_visible(on)
  workspace.get_flyout()?.set_container_visible(on)
  const display = on ? 'block' : 'none'
  workspace.get_parent_svg().style.display = display
  const toolbox = workspace.get_toolbox()?.html_div
  if (toolbox) toolbox.style.display = display
  if (!on) {
    utils.hide_chaff(true)
    return
  }
  utils.start_text_cache()
  try {
    for (const block of workspace.get_top_blocks()) block.draw_stack()
  } finally {
    utils.stop_text_cache()
  }
  workspace.resize()
}

/** Keys go to the workspace that was pressed last. */
export function mark_focused(workspace: WorkspaceSvg): void {
  const { parentWorkspace } = workspace.options
  if (parentWorkspace) {
    parentWorkspace.mark_focused()
    return
  }
  workspace.Tamber.mainWorkspace = workspace
  workspace.set_browser_focus()
}

export function set_browser_focus(workspace: WorkspaceSvg): void {
  const { activeElement } = document
  const svg = workspace.get_parent_svg()
  if (activeElement === svg) return
  if (activeElement instanceof HTMLElement) activeElement.blur()
  // An editor that is higher than the page must not jump under the finger.
  svg.focus({ preventScroll: true })
}
