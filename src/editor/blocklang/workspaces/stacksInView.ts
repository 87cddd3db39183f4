import { filterValues } from '#base/records.ts'
import type { I, WorkspaceSvg } from '#blocks/tamber.ts'

/** Fewer blocks than these are drawn at once. */
const MANY = 100

interface Parts {
  inView: I.WorkspaceJson
  rest: I.WorkspaceJson
}
/** Where the view ends, in the blocks' own measure. */
interface ViewEnd {
  right: number
  bottom: number
}

/** Where the view will end once the workspace is scrolled to this offset. */
export function findViewEnd(workspace: WorkspaceSvg, { x, y }: { x: number; y: number }): ViewEnd {
  const { scale, utils } = workspace
  const { width = 0, height = 0 } = utils.get_svg_size(workspace.get_parent_svg())
  return { right: (width - x) / scale, bottom: (height - y) / scale }
}

/** Sets those stacks apart that begin beside or below the view; nothing when there is little to gain. */
export function splitByView(json: I.WorkspaceJson, { right, bottom }: ViewEnd): Parts | undefined {
  const { blocks, connections, comments } = json
  if (Object.keys(blocks).length < MANY) return undefined
  const hanging = new Set(Object.values(connections).flatMap((links) => Object.keys(links)))
  const outside = new Set<string>()
  for (const [id, { location }] of Object.entries(blocks)) {
    // Blocks of older works may have no location.
    if (!location || hanging.has(id)) continue
    if (location[0] > right || location[1] > bottom) outside.add(id)
  }
  // The set grows on the way.
  for (const id of outside) for (const child in connections[id]) outside.add(child)
  const choose = (isOutside: boolean): I.WorkspaceJson => ({
    blocks: filterValues(blocks, (_, id) => outside.has(id) === isOutside),
    connections: filterValues(connections, (_, id) => outside.has(id) === isOutside),
    comments: filterValues(comments, ({ parent_id: id }) => outside.has(id ?? '') === isOutside),
  })
  const inView = choose(false)
  // Simultaneous edits may have left a block in two stacks: only both together tell which stack has it.
  const isShared = Object.values(inView.connections).some((links) =>
    Object.keys(links).some((id) => outside.has(id)),
  )
  return outside.size === 0 || isShared ? undefined : { inView, rest: choose(true) }
}

/** The order of the stacks tells which one lies over another, and comes first when they are saved. */
export function restoreOrder(
  workspace: WorkspaceSvg,
  whole: I.WorkspaceJson,
  added: I.WorkspaceJson,
): void {
  const places = new Map(Object.keys(whole.blocks).map((id, place) => [id, place]))
  const { top_blocks_: stacks } = workspace
  stacks.sort((a, b) => (places.get(a.id) ?? 0) - (places.get(b.id) ?? 0))
  const drawings = new Set<Element>(stacks.map(({ svg_group }) => svg_group))
  // Comments that belong to no block lie over all stacks.
  let above: Element | undefined = workspace.get_top_comments()[0]?.svg_group
  for (const { id, svg_group } of [...stacks].reverse()) {
    if (added.blocks[id]) {
      const parts: Element[] = [svg_group]
      // The comments of a stack are drawn right after it.
      let next = svg_group.nextElementSibling
      for (; next && !drawings.has(next); next = next.nextElementSibling) parts.push(next)
      if (above) above.before(...parts)
      else workspace.get_canvas()?.append(...parts)
    }
    above = svg_group
  }
}
