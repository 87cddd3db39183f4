import type { WorkspaceJson } from '#blocks/core/workspaceJson.ts'

import type { JsonJavaScriptGenerator } from '../javascriptGenerator.ts'
import type { ValueCode } from '../jsonGenerator.ts'

/** What goes into the code of one block. */
export interface BlockParts {
  /** The expression in an input; what stands last is taken for an empty one. */
  value: (input: string, order: number, when_empty?: string) => string
  /** The indented statements in an input. */
  statement: (input: string) => string
  /** "" for a missing field. */
  field: (name: string) => string
  /** How many inputs are called like this, with a number behind it. */
  count: (prefix: string) => number
  has_input: (name: string) => boolean
  /** The stack below a hat, indented. */
  stack_below: () => string
}

type Convertors = Record<string, (block: BlockParts) => string | ValueCode>

export function register_convertors(
  generator: JsonJavaScriptGenerator,
  convertors: Convertors,
): void {
  for (const [type, convert] of Object.entries(convertors)) {
    generator.register(type, function (json, id) {
      return convert(read_block(this, json, id))
    })
  }
}

function read_block(
  generator: JsonJavaScriptGenerator,
  json: WorkspaceJson,
  id: string,
): BlockParts {
  const block = json.blocks[id]
  if (!block) throw new Error(`the program has no block ${id}`)
  // A block's shadows name all inputs, also the empty ones.
  const inputs = Object.keys(block.shadows)
  return {
    value: (input, order, when_empty = '') =>
      generator.value_to_code(json, id, input, order) || when_empty,
    statement: (input) => generator.statement_to_code(json, id, input),
    // Older works hold numbers here.
    field: (name) => String(generator.get_field_value(block, name) ?? ''),
    count: (prefix) => inputs.filter((name) => new RegExp(`^${prefix}\\d+$`).test(name)).length,
    has_input: (name) => inputs.includes(name),
    stack_below: () => {
      const code = generator.block_to_code(json, generator.find_next_block(json, id))
      const text = typeof code === 'string' ? code : code[0]
      return text && generator.prefix_lines(text, generator.INDENT)
    },
  }
}
