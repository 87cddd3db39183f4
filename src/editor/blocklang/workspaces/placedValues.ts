import type { I, WorkspaceSvg } from '#blocks/tamber.ts'

/**
 * An author may have changed what the values of a widget are, or what its methods take. The program runs as
 * before, so a block that no longer fits stays where somebody has put it, and fits everywhere from then on.
 */
export function keepValuesInPlace({ connections }: I.WorkspaceJson, workspace: WorkspaceSvg): void {
  for (const [parentId, links] of Object.entries(connections)) {
    for (const [childId, link] of Object.entries(links)) {
      const child = workspace.get_block_by_id(childId)
      const parent = workspace.get_block_by_id(parentId)
      if (link.type !== 'input' || !child?.output_connection || child.parent_block) continue
      const isOfWidget = [child, parent].some((block) => block?.type.startsWith('widget_'))
      const place = parent?.get_input(link.input_name)?.connection
      if (isOfWidget) place?.connect(child.output_connection.set_check(undefined), true)
    }
  }
}
