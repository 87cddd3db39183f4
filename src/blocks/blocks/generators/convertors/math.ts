import type { JsonJavaScriptGenerator } from '../javascriptGenerator.ts'
import type { ValueCode } from '../jsonGenerator.ts'
import { type BlockParts, register_convertors } from './readBlock.ts'

export function load_json_js_generator_math(generator: JsonJavaScriptGenerator): void {
  const { ORDER_ATOMIC, ORDER_MEMBER, ORDER_FUNCTION_CALL, ORDER_UNARY_NEGATION } = generator
  const { ORDER_DIVISION, ORDER_MULTIPLICATION, ORDER_MODULUS, ORDER_SUBTRACTION } = generator
  const { ORDER_ADDITION, ORDER_EQUALITY, ORDER_COMMA, ORDER_NONE } = generator

  const arithmetic = new Map<string, [operator: string, order: number]>([
    ['ADD', ['+', ORDER_ADDITION]],
    ['MINUS', ['-', ORDER_SUBTRACTION]],
    ['MULTIPLY', ['*', ORDER_MULTIPLICATION]],
    ['DIVIDE', ['/', ORDER_DIVISION]],
  ])

  function of_one_number({ field, value }: BlockParts): ValueCode {
    const operator = field('OP')
    if (operator === 'NEG') {
      const number = value('NUM', ORDER_UNARY_NEGATION, '0')
      // "--3" would be another operator.
      return [number.startsWith('-') ? `- ${number}` : `-${number}`, ORDER_UNARY_NEGATION]
    }
    const is_angle = ['SIN', 'COS', 'TAN'].includes(operator)
    const number = value('NUM', is_angle ? ORDER_DIVISION : ORDER_NONE, '0')
    switch (operator) {
      case 'ABS':
        return [`Math.abs(${number})`, ORDER_FUNCTION_CALL]
      case 'ROOT':
        return [`Math.sqrt(${number})`, ORDER_FUNCTION_CALL]
      case 'LN':
        return [`Math.log(${number})`, ORDER_FUNCTION_CALL]
      case 'EXP':
        return [`Math.exp(${number})`, ORDER_FUNCTION_CALL]
      case 'POW10':
        return [`Math.pow(10,${number})`, ORDER_FUNCTION_CALL]
      case 'ROUND':
        return [`Math.round(${number})`, ORDER_FUNCTION_CALL]
      case 'ROUNDUP':
        return [`Math.ceil(${number})`, ORDER_FUNCTION_CALL]
      case 'ROUNDDOWN':
        return [`Math.floor(${number})`, ORDER_FUNCTION_CALL]
      case 'SIN':
      case 'COS':
      case 'TAN':
        return [`Math.${operator.toLowerCase()}(${number} / 180 * Math.PI)`, ORDER_FUNCTION_CALL]
      case 'LOG10':
        return [`Math.log(${number}) / Math.log(10)`, ORDER_DIVISION]
      case 'ASIN':
      case 'ACOS':
      case 'ATAN':
        return [`Math.${operator.toLowerCase()}(${number}) / Math.PI * 180`, ORDER_DIVISION]
      default:
        throw new Error(`Unknown math operator: ${operator}`)
    }
  }

  function check_property({ field, value }: BlockParts): string {
    const number = value('NUMBER_TO_CHECK', ORDER_MODULUS, '0')
    switch (field('PROPERTY')) {
      case 'EVEN':
        return `${number} % 2 === 0`
      case 'ODD':
        return `${number} % 2 === 1`
      case 'PRIME':
        return `Math.isPrime(${number})`
      case 'WHOLE':
        return `${number} % 1 === 0`
      case 'POSITIVE':
        return `${number} > 0`
      case 'NEGATIVE':
        return `${number} < 0`
      case 'DIVISIBLE_BY':
        return `${number} % ${value('DIVISOR', ORDER_MODULUS, '0')} === 0`
      default:
        return ''
    }
  }

  register_convertors(generator, {
    random({ value }) {
      const [a, b] = [value('a', ORDER_COMMA, '0'), value('b', ORDER_COMMA, '0')]
      return [`Math.floor(Math.random() * (${b} - ${a}) + ${a})`, ORDER_FUNCTION_CALL]
    },
    divisible_by({ value }) {
      const number = value('NUMBER_TO_CHECK', ORDER_MODULUS, '0')
      return [`${number} % ${value('DIVISOR', ORDER_MODULUS, '0')} === 0`, ORDER_EQUALITY]
    },
    calculate: ({ value }) => [`(${value('input', ORDER_MEMBER).replace(/'/g, '')})`, ORDER_ATOMIC],
    math_arithmetic({ field, value }) {
      if (field('OP') === 'POWER') {
        const [base, power] = [value('A', ORDER_COMMA, '0'), value('B', ORDER_COMMA, '0')]
        return [`Math.pow(${base}, ${power})`, ORDER_FUNCTION_CALL]
      }
      const operation = arithmetic.get(field('OP'))
      if (!operation) throw new Error(`Unknown math operator: ${field('OP')}`)
      const [operator, order] = operation
      return [`${value('A', order, '0')} ${operator} ${value('B', order, '0')}`, order]
    },
    math_single: of_one_number,
    math_trig: of_one_number,
    math_round: of_one_number,
    math_modulo: ({ value }) => [
      `${value('DIVIDEND', ORDER_MODULUS, '0')} % ${value('DIVISOR', ORDER_MODULUS, '0')}`,
      ORDER_MODULUS,
    ],
    math_number_property: (block) => [check_property(block), ORDER_EQUALITY],
  })
}
