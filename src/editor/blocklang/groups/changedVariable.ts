import { parseBlockInfoComment } from '../program/blockInfo.ts'
import { quoteJson } from '../program/callTexts.ts'
import type { BlockCode } from '../registry/blockCode.ts'

/**
 * The quoted id of the variable that the code reads, by which the player shows its changes. Any other
 * expression gives the empty text.
 */
export function variableIdOf(
  code: string,
  fieldName: 'ARRAY' | 'OBJECT',
  { json }: BlockCode,
): string {
  const block = json.blocks[parseBlockInfoComment(code).get('blockId') ?? '']
  return quoteJson(block?.fields[fieldName] ?? '')
}
