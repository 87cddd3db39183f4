import {
  type I,
  JsonJavaScriptGenerator,
  load_basic_blocks_json_js_generators,
} from '#blocks/tamber.ts'

import { tagWithBlockInfo } from '../program/blockInfo.ts'

/** How tightly the outermost operator of an expression binds. */
export type Order = Exclude<
  Extract<keyof JsonJavaScriptGenerator, `ORDER_${string}`>,
  'ORDER_OVERRIDES'
>

/**
 * A text for a statement, or for a value that needs no parentheses anywhere; a pair for any other
 * value; "" for a block that does nothing.
 */
export type BlockSnippet = string | [expression: string, order: Order]

/** What snippets have to know of the place that they are written for. */
type DynamicValue =
  | '__CURRENT_SCREEN_ID__'
  | '__CURRENT_PROJECT_ID__'
  | '__DEFINING_PROCEDURE__'
  | '__INSIDE_LOOP__'

/** Writes programs, and knows the code of every block. */
export class BlockSnippetGenerator {
  readonly generator = new JsonJavaScriptGenerator()
  readonly dynamicValueMap = new Map<DynamicValue, string>()

  constructor() {
    load_basic_blocks_json_js_generators(this.generator)
  }

  /** Statements and plain values get a comment that names their block. */
  insertBlockSnippetGenerator(
    type: string,
    generate: (json: I.WorkspaceJson, id: string) => BlockSnippet,
  ): void {
    this.generator.register(type, (json, id) => {
      const code = generate(json, id)
      if (typeof code !== 'string') return [code[0], this.generator[code[1]]]
      if (!code.trim()) return code
      const widgetId = json.blocks[id]?.fields.WIDGET_ID
      return tagWithBlockInfo(code, { blockId: id, blockType: type, ...(widgetId && { widgetId }) })
    })
  }

  workspaceToCode(json: I.WorkspaceJson, filter?: (type: string) => boolean): string {
    return this.generator.workspace_to_code(json, filter)
  }
  /** Gives the indented statements in an input, "" for an empty one. */
  statementToCode(json: I.WorkspaceJson, id: string, input: string): string {
    return this.generator.statement_to_code(json, id, input)
  }
  /** Gives the expression in an input, "" for an empty one. */
  valueToCode(json: I.WorkspaceJson, id: string, input: string, outer: Order): string {
    return this.generator.value_to_code(json, id, input, this.generator[outer])
  }

  /** Gives the key itself where nothing is set. */
  getDynamicValue(key: DynamicValue, emptyIfMissing = false): string {
    return this.dynamicValueMap.get(key) || (emptyIfMissing ? '' : key)
  }
  setDynamicValue(key: DynamicValue, value: string): void {
    this.dynamicValueMap.set(key, value)
  }
  clearAllDynamicValues(): void {
    this.dynamicValueMap.clear()
  }
  /** Sets the mark for as long as `generate` runs. */
  generateMarked(mark: DynamicValue, generate: () => string): string {
    const before = this.dynamicValueMap.get(mark) ?? ''
    this.dynamicValueMap.set(mark, 'true')
    try {
      return generate()
    } finally {
      this.dynamicValueMap.set(mark, before)
    }
  }
}

const host = new BlockSnippetGenerator()
export const getBlockSnippetGenerator = (): BlockSnippetGenerator => host
