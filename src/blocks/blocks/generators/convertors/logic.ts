import type { JsonJavaScriptGenerator } from '../javascriptGenerator.ts'
import { register_convertors } from './readBlock.ts'

const COMPARISONS = new Map([
  ['EQ', '==='],
  ['NEQ', '!='],
  ['LT', '<'],
  ['LTE', '<='],
  ['GT', '>'],
  ['GTE', '>='],
])

export function load_json_js_generator_logic(generator: JsonJavaScriptGenerator): void {
  const { ORDER_ATOMIC, ORDER_LOGICAL_NOT, ORDER_EQUALITY, ORDER_RELATIONAL } = generator
  const { ORDER_LOGICAL_AND, ORDER_LOGICAL_OR } = generator
  register_convertors(generator, {
    logic_negate: ({ value }) => [
      `!${value('BOOL', ORDER_LOGICAL_NOT, 'false')}`,
      ORDER_LOGICAL_NOT,
    ],
    logic_boolean: ({ field }) => [field('BOOL') === 'TRUE' ? 'true' : 'false', ORDER_ATOMIC],
    logic_compare({ field, value }) {
      const operator = COMPARISONS.get(field('OP'))
      if (!operator) throw new Error(`Unknown comparison: ${field('OP')}`)
      const order = operator.endsWith('==') || operator === '!=' ? ORDER_EQUALITY : ORDER_RELATIONAL
      return [`${value('A', order, '0')} ${operator} ${value('B', order, '0')}`, order]
    },
    logic_operation({ field, value }) {
      const [operator, order] =
        field('OP') === 'AND' ? ['&&', ORDER_LOGICAL_AND] : ['||', ORDER_LOGICAL_OR]
      return [`${value('A', order, 'false')} ${operator} ${value('B', order, 'false')}`, order]
    },
  })
}
