import type { I } from '#blocks/tamber.ts'

import { wrapWithContext } from '../program/blockContext.ts'
import { readMutationAttributes } from '../program/mutationAttributes.ts'
import type { BlockSnippetGenerator, Order } from './snippetHost.ts'

/** A saved block as its own code sees it. */
export interface BlockCode {
  id: string
  /** Of the screen whose program is being written. */
  screenId: string
  /** The names of all inputs in their order, also of the empty ones. */
  inputs: string[]
  /** All blocks of the screen. */
  json: I.WorkspaceJson
  /**
   * The expression in an input. Ask once: asking twice doubles the work at every level. `outer` is the
   * operator around it, for the parentheses. An argument of a call needs none given.
   */
  value: (input: string, outer?: Order) => string
  /** The indented statements in an input. */
  body: (input: string) => string
  /** The same for statements that repeat. */
  loopBody: (input: string) => string
  /** "" for a missing field. */
  field: (name: string) => string
  /** An attribute of the block's mutation, "" for a missing one. */
  mutation: (attribute: string) => string
  /** So that reports of the statement name the block. */
  inContext: (statement: string) => string
  valueInContext: (expression: string) => string
}

export function readBlockCode(
  host: BlockSnippetGenerator,
  json: I.WorkspaceJson,
  id: string,
): BlockCode {
  const block = json.blocks[id]
  if (!block) throw new Error(`the program has no block ${id}`)
  const screenId = host.getDynamicValue('__CURRENT_SCREEN_ID__')
  const context = { blockId: id, blockType: block.type, screenId }
  const body = (input: string) => host.statementToCode(json, id, input)
  return {
    id,
    screenId,
    inputs: Object.keys(block.shadows),
    json,
    value: (input, outer = 'ORDER_FUNCTION_CALL') => host.valueToCode(json, id, input, outer),
    body,
    loopBody: (input) => host.generateMarked('__INSIDE_LOOP__', () => body(input)),
    // Older works hold numbers here.
    field: (name) => String(block.fields[name] ?? ''),
    mutation: (attribute) => readMutationAttributes(block.mutation)[attribute] ?? '',
    inContext: (code) => wrapWithContext(code, context),
    valueInContext: (code) => wrapWithContext(code, context, true),
  }
}
