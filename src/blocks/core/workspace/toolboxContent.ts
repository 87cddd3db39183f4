import type { WorkspaceSvg } from './workspaceSvg.ts'

/** Gives the toolbox other content of the same kind: categories, or blocks in a flyout. */
export function update_toolbox(workspace: WorkspaceSvg, content: string | Element): void {
  const { options, toolbox_, flyout_, xml } = workspace
  const tree = typeof content === 'string' ? xml.text_to_dom(content) : content
  if (!tree) {
    if (options.toolbox_config) throw new Error("Can't nullify an existing toolbox.")
    return
  }
  if (!options.toolbox_config) {
    throw new Error("Existing toolbox is undefined.  Can't create new toolbox.")
  }
  if (tree.querySelector('category')) {
    if (!toolbox_) throw new Error("Existing toolbox has no categories.  Can't change mode.")
    options.toolbox_config = tree
    toolbox_.populate(tree)
  } else {
    if (!flyout_) throw new Error("Existing toolbox has categories.  Can't change mode.")
    options.toolbox_config = tree
    flyout_.show([...tree.children])
  }
}

/** Shows the open category anew: its blocks may have changed. */
export function refresh_toolbox_selection(workspace: WorkspaceSvg): void {
  // A flyout's workspace has no toolbox: it belongs to that of its target.
  const owner = workspace.toolbox_ ? workspace : workspace.target_workspace
  if (owner?.toolbox_refresh_enabled_) owner.toolbox_?.refresh_selection()
}
