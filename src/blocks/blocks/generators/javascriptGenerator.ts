import { JsonGenerator } from './jsonGenerator.ts'

const ESCAPES: Record<string, string> = {
  '\\': '\\\\',
  "'": "\\'",
  '\n': '\\n',
  '\r': '\\r',
  '\u2028': '\\u2028',
  '\u2029': '\\u2029',
}

/** Writes the programs that the player runs. */
export class JsonJavaScriptGenerator extends JsonGenerator {
  readonly ORDER_ATOMIC = 0
  readonly ORDER_NEW = 1.1
  readonly ORDER_MEMBER = 1.2
  readonly ORDER_FUNCTION_CALL = 2
  readonly ORDER_INCREMENT = 3
  readonly ORDER_DECREMENT = 3
  readonly ORDER_BITWISE_NOT = 4.1
  readonly ORDER_UNARY_PLUS = 4.2
  readonly ORDER_UNARY_NEGATION = 4.3
  readonly ORDER_LOGICAL_NOT = 4.4
  readonly ORDER_TYPEOF = 4.5
  readonly ORDER_VOID = 4.6
  readonly ORDER_DELETE = 4.7
  readonly ORDER_DIVISION = 5.1
  readonly ORDER_MULTIPLICATION = 5.2
  readonly ORDER_MODULUS = 5.3
  readonly ORDER_SUBTRACTION = 6.1
  readonly ORDER_ADDITION = 6.2
  readonly ORDER_BITWISE_SHIFT = 7
  readonly ORDER_RELATIONAL = 8
  readonly ORDER_IN = 8
  readonly ORDER_INSTANCEOF = 8
  readonly ORDER_EQUALITY = 9
  readonly ORDER_BITWISE_AND = 10
  readonly ORDER_BITWISE_XOR = 11
  readonly ORDER_BITWISE_OR = 12
  readonly ORDER_LOGICAL_AND = 13
  readonly ORDER_LOGICAL_OR = 14
  readonly ORDER_CONDITIONAL = 15
  readonly ORDER_ASSIGNMENT = 16
  readonly ORDER_COMMA = 17
  readonly ORDER_NONE = 99
  override readonly ORDER_OVERRIDES: JsonGenerator['ORDER_OVERRIDES'] = [
    [this.ORDER_FUNCTION_CALL, this.ORDER_MEMBER],
    [this.ORDER_FUNCTION_CALL, this.ORDER_FUNCTION_CALL],
    [this.ORDER_MEMBER, this.ORDER_MEMBER],
    [this.ORDER_MEMBER, this.ORDER_FUNCTION_CALL],
    [this.ORDER_LOGICAL_NOT, this.ORDER_LOGICAL_NOT],
    [this.ORDER_MULTIPLICATION, this.ORDER_MULTIPLICATION],
    [this.ORDER_ADDITION, this.ORDER_ADDITION],
    [this.ORDER_LOGICAL_AND, this.ORDER_LOGICAL_AND],
    [this.ORDER_LOGICAL_OR, this.ORDER_LOGICAL_OR],
  ]

  constructor() {
    super('Javascript')
  }

  scrub_naked_value(code: string): string {
    return `${code};\n`
  }
  quote(text: string): string {
    return `'${text.replace(/[\\'\n\r\u2028\u2029]/g, (character) => ESCAPES[character]!)}'`
  }
  /** All that ends a line comment begins another one: what users write never runs. */
  add_comment_prefix(text: string): string {
    return this.prefix_lines(text.replace(/\r\n?|[\u2028\u2029]/g, '\n'), '// ')
  }
}
