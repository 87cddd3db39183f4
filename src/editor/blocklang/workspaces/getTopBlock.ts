import type { I } from '#blocks/tamber.ts'

/** The first block of the stack that a saved block is in. */
export function getTopBlock(blocks: I.WorkspaceJson['blocks'], id: string): I.BlockJson {
  const seen = new Set<string>()
  let top = blocks[id]!
  // Simultaneous edits may have left a ring.
  while (top.parent_id && blocks[top.parent_id] && !seen.has(top.id)) {
    seen.add(top.id)
    top = blocks[top.parent_id]!
  }
  return top
}
