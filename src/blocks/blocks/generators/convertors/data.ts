import type { JsonJavaScriptGenerator } from '../javascriptGenerator.ts'
import { find_name, type NamePairs } from './names.ts'
import { type BlockParts, register_convertors } from './readBlock.ts'

export function load_json_js_generators_data(
  generator: JsonJavaScriptGenerator,
  get_pairs: (kind: 'any' | 'list') => NamePairs,
): void {
  const { ORDER_ATOMIC, ORDER_FUNCTION_CALL, ORDER_ASSIGNMENT } = generator
  const list = ({ value }: BlockParts, input: string) => {
    const code = value(input, ORDER_FUNCTION_CALL)
    return code && code !== '?' ? code : '[]'
  }
  const item = ({ value }: BlockParts) => value('VALUE', ORDER_FUNCTION_CALL, "''")
  register_convertors(generator, {
    variables_get: ({ field }) => [find_name(get_pairs('any'), field('VAR')), ORDER_ATOMIC],
    variables_set({ field, value }) {
      const name = find_name(get_pairs('any'), field('VAR'))
      return `${name} = ${value('VALUE', ORDER_ASSIGNMENT, '0')};\n`
    },
    change_variable({ field, value }) {
      const name = find_name(get_pairs('any'), field('valname'))
      const code = value('n', ORDER_FUNCTION_CALL, "''")
      const amount = Number(code) > 0 ? code : `(${code})`
      switch (field('method')) {
        case 'increase':
          return `${name} = ${name} + ${amount};\n`
        case 'decrease':
          return `${name} = ${name} - ${amount};\n`
        default:
          return ''
      }
    },
    lists_get: ({ field }) => [find_name(get_pairs('list'), field('VAR')), ORDER_ATOMIC],
    lists_append: (block) => `${list(block, 'VAR')}.push(${item(block)});\n`,
    lists_insert_value(block) {
      const place = place_of(block.value('INDEX', ORDER_FUNCTION_CALL, '0'))
      return `${list(block, 'VAR')}.splice(${place}, 0, ${item(block)});\n`
    },
    lists_copy: (block) => `${list(block, 'TARGET')} = ${list(block, 'VALUE')}.concat();\n`,
    lists_length: (block) => [`${list(block, 'VAR')}.length`, ORDER_FUNCTION_CALL],
    lists_is_exist: (block) => [
      `${list(block, 'VAR')}.includes(${item(block)})`,
      ORDER_FUNCTION_CALL,
    ],
    lists_index_of: (block) => [
      `${list(block, 'VAR')}.indexOf(${item(block)})`,
      ORDER_FUNCTION_CALL,
    ],
  })
}

/** Items are counted from 1. Only a place written as a number is known before the program runs. */
function place_of(index: string): string {
  const number = parseInt(index)
  if (Number.isNaN(number)) return `${index} - 1`
  return String(number > 0 ? number - 1 : number + 1)
}
