// Writes the saved blocks of a screen as nested calls:
//   savedBlocks(block('loop_finitely', { TIMES: 3, DO: [block('sleep', { SECONDS: 1 })] }))
import { type I, number_shadow, text_shadow } from '#blocks/tamber.ts'

export interface SavedBlock {
  type: string
  contents: Contents
  more: Partial<I.BlockJson>
}

/**
 * In the order of the inputs. A text is a field, a number or a block lies in a value input, a list of
 * blocks in the body of a loop and the like; an empty list is any empty input.
 */
type Contents = Record<string, string | number | SavedBlock | SavedBlock[]>

/** With `more` a block gets its mutation, an id that others name, or its place. */
export const block = (
  type: string,
  contents: Contents = {},
  more: Partial<I.BlockJson> = {},
): SavedBlock => ({ type, contents, more })

/** The white slot with a text that one can type over. */
export const text = (words: string): SavedBlock =>
  block('text', { TEXT: words }, { is_shadow: true })

export const join = (...parts: SavedBlock[]): SavedBlock =>
  block('text_join', Object.fromEntries(parts.map((part, index) => [`ADD${index}`, part])), {
    mutation: `<mutation xmlns="http://www.w3.org/1999/xhtml" items="${parts.length}"></mutation>`,
  })

const number = (digits: number) =>
  block('math_number', { NUM: String(digits) }, { is_shadow: true })

/** Each argument is a block that lies on the workspace, or a stack of some. */
export function savedBlocks(...stacks: (SavedBlock | SavedBlock[])[]): I.WorkspaceJson {
  const json: I.WorkspaceJson = { blocks: {}, connections: {}, comments: {} }
  let count = 0
  /** How many blocks stand one below the other. */
  let rows = 0

  function add({ type, contents, more }: SavedBlock, parent_id: string | null): I.BlockJson {
    count++
    const id = more.id ?? `block${count}`
    const links: I.WorkspaceJson['connections'][string] = (json.connections[id] = {})
    const record = (json.blocks[id] = blockRecord({ type, id, parent_id, ...more }))
    for (const [name, content] of Object.entries(contents)) {
      if (typeof content === 'string') {
        record.fields[name] = content
        continue
      }
      record.shadows[name] = ''
      if (Array.isArray(content)) {
        const first = addStack(content, id)
        if (first) links[first] = { type: 'input', input_type: 'statement', input_name: name }
        continue
      }
      const held = add(typeof content === 'number' ? number(content) : content, id)
      held.is_output = true
      links[held.id] = { type: 'input', input_type: 'value', input_name: name }
      if (held.type === 'math_number') record.shadows[name] = number_shadow(held.fields.NUM)
      if (held.type === 'text') record.shadows[name] = text_shadow(held.fields.TEXT)
    }
    return record
  }

  function addStack(stack: SavedBlock[], parent: string | null): string | undefined {
    const ids: string[] = []
    for (const item of stack) {
      rows++
      const above = ids[ids.length - 1]
      const { id } = add(item, above ?? parent)
      if (above) json.connections[above]![id] = { type: 'next' }
      ids.push(id)
    }
    return ids[0]
  }

  stacks.forEach((stack, index) => {
    const top = 40 + 60 * index + 50 * rows
    const first = addStack([stack].flat(), null)
    const record = json.blocks[first ?? '']
    if (record && !record.location[1]) record.location = [40, top]
  })
  return json
}

/** A block as it is saved when nobody has changed anything about it. */
export const blockRecord = ({
  type,
  id,
  ...more
}: Pick<I.BlockJson, 'type' | 'id'> & Partial<I.BlockJson>): I.BlockJson => ({
  type,
  id,
  comment: null,
  is_shadow: false,
  collapsed: false,
  disabled: false,
  deletable: true,
  movable: true,
  editable: true,
  visible: 'visible',
  location: [0, 0],
  shadows: {},
  fields: {},
  field_constraints: {},
  field_extra_attr: {},
  mutation: '',
  is_output: false,
  parent_id: null,
  ...more,
})
