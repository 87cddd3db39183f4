import { COLLAPSED_INPUT_NAME, type I } from '#blocks/tamber.ts'

/** Without what simultaneous edits leave behind, and in an order that is the same for everybody. */
export function soundBlocks({ blocks, connections, comments }: I.WorkspaceJson): I.WorkspaceJson {
  const links = pick(connections, (_, parent) => parent in blocks)
  for (const parent in links) {
    links[parent] = pick(links[parent]!, (_, child) => blocks[child]?.parent_id === parent)
  }
  const isLinked = ({ id, parent_id }: I.BlockJson) => id in (links[parent_id ?? ''] ?? {})
  return {
    blocks: pick(blocks, (block) => !block.is_shadow || isLinked(block)),
    connections: links,
    comments: pick(comments, ({ parent_id }) => !parent_id || parent_id in blocks),
  }
}

function pick<Value>(record: Record<string, Value>, test: (value: Value, key: string) => boolean) {
  const entries = Object.entries(record).filter(([key, value]) => test(value, key))
  return Object.fromEntries(entries.sort(([a], [b]) => (a < b ? -1 : 1)))
}

/** What people see. Stored templates, and places of linked blocks, may differ between editors. */
export function visibleBlocks({ blocks, connections, comments }: I.WorkspaceJson) {
  const seen: Record<string, unknown> = {}
  for (const { id, type, parent_id, location, disabled, ...block } of Object.values(blocks)) {
    const link = connections[parent_id ?? '']?.[id]
    const place = link
      ? [parent_id, link.type === 'input' ? link.input_name : undefined]
      : location.map(Math.round)
    // Calls take their function's name by themselves.
    const fields = type.startsWith('procedures_2_call') || block.fields
    // Shadows made from XML don't list theirs. Folded blocks have one more.
    const names = Object.keys(block.shadows).filter((name) => name !== COLLAPSED_INPUT_NAME)
    const inputs = block.is_shadow || names.sort()
    seen[id] = { place, disabled, fields, inputs }
  }
  for (const { id, text } of Object.values(comments)) seen[id] = text
  return seen
}
