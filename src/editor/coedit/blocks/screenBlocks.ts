import type { Doc } from 'ot-json1'

import { mapValues } from '#base/records.ts'
import { COLLAPSED_INPUT_NAME, type I, PROCEDURE_BLOCK_TYPES, vec2 } from '#blocks/tamber.ts'
import { getTopBlock } from '#editor/blocklang/workspaces/getTopBlock.ts'
import type { WorkspacesRecord } from '#editor/blocklang/workspaces/workspaceData.ts'

import { makeShadow } from './shadowOperations.ts'
import { fitFunctions } from './sharedFunctions.ts'

/** Without what simultaneous edits leave behind, and in an order that is the same for everybody. */
export function mendBlocks(stored: I.WorkspaceJson | null): I.WorkspaceJson {
  if (!stored) return { blocks: {}, connections: {}, comments: {} }
  const known = mended.get(stored)
  if (known) return known
  const blocks = mend(stored)
  mended.set(stored, blocks).set(blocks, blocks)
  return blocks
}

/**
 * What the shared document is to have when a page shows these blocks. A note that came while somebody else deleted its
 * block stays there unseen: undo may bring the block back.
 */
export function withHiddenNotes(shown: I.WorkspaceJson, stored: I.WorkspaceJson): I.WorkspaceJson {
  const { blocks = {}, comments = {} } = stored as Partial<I.WorkspaceJson>
  const hidden = pick(comments, (note) =>
    Boolean(note?.id && note.parent_id && !(note.parent_id in blocks)),
  )
  return { ...shown, comments: { ...hidden, ...shown.comments } }
}

/** The whole project, as editors load it. */
export function withMendedBlocks(doc: Doc): Doc {
  const { tamber, ...project } = doc as unknown as { tamber?: WorkspacesRecord }
  if (!tamber) return doc
  const screens = Object.entries(tamber).map(([id, screen]) => [
    id,
    { ...screen, workspaceJson: mendBlocks(screen.workspaceJson) },
  ])
  return { ...project, tamber: Object.fromEntries(screens) as Doc }
}

/** Each change gives the document new records. */
const mended = new WeakMap<I.WorkspaceJson, I.WorkspaceJson>()

/** Older works have no comments. */
function mend({
  blocks: stored = {},
  connections = {},
  comments = {},
}: Partial<I.WorkspaceJson>): I.WorkspaceJson {
  const blocks = pick(stored, (block) => Boolean(block?.type))
  for (const id in blocks) blocks[id] = complete(id, blocks[id]!)
  const links = pick(connections, (_, parent) => parent in blocks)
  for (const parent in links) {
    const own = pick(links[parent]!, (_, child) => blocks[child]?.parent_id === parent)
    links[parent] = pick(own, (link, child) => !isCovered(blocks, own, child, link))
  }
  for (const parent in links) makeRoom(blocks, links, parent)
  const json = fitFunctions({ blocks, connections: links, comments: {} })
  json.blocks = pick(json.blocks, (block) => !isDependent(block) || isLinked(json, block))
  for (const block of Object.values(json.blocks)) {
    if (block.parent_id && !isLinked(json, block)) json.blocks[block.id] = comeLoose(json, block)
  }
  json.comments = placeComments(
    json.blocks,
    pick(
      comments,
      (comment) => Boolean(comment?.id) && (!comment.parent_id || comment.parent_id in json.blocks),
    ),
  )
  for (const { id, parent_id } of Object.values(json.comments)) {
    const noted = json.blocks[parent_id ?? '']
    if (noted && noted.comment !== id) json.blocks[noted.id] = { ...noted, comment: id }
  }
  fillInputs(json)
  return json
}

/** Somebody's editor may have sent half of it. */
function complete(id: string, block: Partial<I.BlockJson>): I.BlockJson {
  const isWhole = block.id && block.location && block.fields && block.shadows
  const filled = { parent_id: null, location: [0, 0], fields: {}, shadows: {}, ...block, id }
  return (isWhole ? block : filled) as I.BlockJson
}

/** A block has one comment. When two people have written one each, the other stays by itself. */
function placeComments(
  blocks: I.WorkspaceJson['blocks'],
  comments: I.WorkspaceJson['comments'],
): I.WorkspaceJson['comments'] {
  const known = new Map<string, string>()
  for (const { id, parent_id } of Object.values(comments)) {
    if (parent_id && (!known.has(parent_id) || blocks[parent_id]!.comment === id))
      known.set(parent_id, id)
  }
  return mapValues(comments, (comment) => {
    const { id, parent_id, location } = comment
    if (!parent_id || known.get(parent_id) === id) return comment
    const place = vec2.add(vec2.create(), getTopBlock(blocks, parent_id).location, BESIDE)
    return { ...comment, parent_id: null, location: vec2.add(place, place, location ?? [0, 0]) }
  })
}

/** Shadow blocks give way to others, and to those of somebody else. */
function isCovered(
  blocks: I.WorkspaceJson['blocks'],
  links: Record<string, I.ConnectionJson>,
  child: string,
  link: I.ConnectionJson,
): boolean {
  if (!blocks[child]!.is_shadow || link.type !== 'input') return false
  return Object.entries(links).some(
    ([id, other]) =>
      other.type === 'input' &&
      other.input_name === link.input_name &&
      (!blocks[id]!.is_shadow || id < child),
  )
}

/** Two people may have put a block each at one place. One stays there, the other below it or loose. */
function makeRoom(
  blocks: I.WorkspaceJson['blocks'],
  links: I.WorkspaceJson['connections'],
  parent: string,
): void {
  const own = links[parent]!
  const first = new Map<string, string>()
  for (const [child, link] of Object.entries(own)) {
    const place = link.type === 'input' ? link.input_name : ''
    const present = first.get(place)
    const record = blocks[child]!
    // A function has all of its parameters.
    if (isDependent(record)) continue
    if (present === undefined) {
      first.set(place, child)
      continue
    }
    delete own[child]
    if (record.is_output) continue
    const last = findLast(links, present)
    links[last]![child] = { type: 'next' }
    blocks[child] = { ...record, parent_id: last }
  }
}

/** For a block whose place is gone or taken: it now lies beside the stack that it was in. */
function comeLoose({ blocks }: I.WorkspaceJson, block: I.BlockJson): I.BlockJson {
  const location = vec2.clone(block.location)
  if (blocks[block.parent_id!]) {
    vec2.add(location, getTopBlock(blocks, block.parent_id!).location, BESIDE)
  }
  return { ...block, parent_id: null, location }
}

const BESIDE = [48, 48] as const

/** Of the stack that begins with this block. */
function findLast(links: I.WorkspaceJson['connections'], first: string): string {
  const stack = new Set([first])
  // The set grows on the way, but not in a ring.
  for (const id of stack) {
    const next = Object.entries(links[id] ?? {}).find(([, link]) => link.type === 'next')
    if (next) stack.add(next[0])
  }
  return [...stack].pop()!
}

/** Blocks that can't lie about by themselves. */
const isDependent = ({ is_shadow, type }: I.BlockJson) =>
  is_shadow || type === PROCEDURE_BLOCK_TYPES.PARAM_ON_BLOCK
const isLinked = ({ connections }: I.WorkspaceJson, { id, parent_id }: I.BlockJson) =>
  id in (connections[parent_id ?? ''] ?? {})

/** The library would give the shadow blocks that are missing other ids in each editor. */
function fillInputs({ blocks, connections }: I.WorkspaceJson): void {
  for (const { id, shadows } of Object.values(blocks)) {
    const links = (connections[id] ??= {})
    const filled = new Set(
      Object.values(links).map((link) => (link.type === 'input' ? link.input_name : '')),
    )
    for (const [input_name, template] of Object.entries(shadows)) {
      if (!template || filled.has(input_name)) continue
      const shadow = makeShadow(template, id, id + input_name)
      if (!shadow) continue
      blocks[shadow.id] = shadow
      connections[shadow.id] = {}
      links[shadow.id] = { type: 'input', input_type: 'value', input_name }
    }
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
    // Shadow blocks made from XML don't list their inputs. Folded blocks have one more.
    const names = Object.keys(block.shadows).filter((name) => name !== COLLAPSED_INPUT_NAME)
    const inputs = block.is_shadow || names.sort()
    seen[id] = { place, disabled, fields, inputs }
  }
  for (const { id, text, ...comment } of Object.values(comments)) {
    const { color_theme, pinned, auto_layout, size } = comment
    // Where the size follows the text, it depends on the fonts.
    const ownSize = auto_layout === false && size
    seen[id] = { text, theme: color_theme ?? 'BLUE', isOpen: Boolean(pinned), ownSize }
  }
  return seen
}
