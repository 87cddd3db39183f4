import { JsonGenerator } from './jsonGenerator.ts'

export class JsonPythonGenerator extends JsonGenerator {
  readonly ORDER_ATOMIC = 0
  readonly ORDER_COLLECTION = 1
  readonly ORDER_STRING_CONVERSION = 1
  readonly ORDER_MEMBER = 2.1
  readonly ORDER_FUNCTION_CALL = 2.2
  readonly ORDER_EXPONENTIATION = 3
  readonly ORDER_UNARY_SIGN = 4
  readonly ORDER_BITWISE_NOT = 4
  readonly ORDER_MULTIPLICATIVE = 5
  readonly ORDER_ADDITIVE = 6
  readonly ORDER_BITWISE_SHIFT = 7
  readonly ORDER_BITWISE_AND = 8
  readonly ORDER_BITWISE_XOR = 9
  readonly ORDER_BITWISE_OR = 10
  readonly ORDER_RELATIONAL = 11
  readonly ORDER_LOGICAL_NOT = 12
  readonly ORDER_LOGICAL_AND = 13
  readonly ORDER_LOGICAL_OR = 14
  readonly ORDER_CONDITIONAL = 15
  readonly ORDER_LAMBDA = 16
  readonly ORDER_NONE = 99
  readonly ORDER_EQUALITY = 9
  override readonly ORDER_OVERRIDES: JsonGenerator['ORDER_OVERRIDES'] = [
    [this.ORDER_FUNCTION_CALL, this.ORDER_MEMBER],
    [this.ORDER_FUNCTION_CALL, this.ORDER_FUNCTION_CALL],
    [this.ORDER_MEMBER, this.ORDER_MEMBER],
    [this.ORDER_MEMBER, this.ORDER_FUNCTION_CALL],
    [this.ORDER_LOGICAL_NOT, this.ORDER_LOGICAL_NOT],
    [this.ORDER_LOGICAL_AND, this.ORDER_LOGICAL_AND],
    [this.ORDER_LOGICAL_OR, this.ORDER_LOGICAL_OR],
  ]

  constructor() {
    super('Python')
  }

  scrub_naked_value(code: string): string {
    return `${code}\n`
  }
  quote(text: string): string {
    const escaped = text.replace(/[\\\n%]/g, '\\$&')
    if (!escaped.includes("'")) return `'${escaped}'`
    return escaped.includes('"') ? `'${escaped.replace(/'/g, "\\'")}'` : `"${escaped}"`
  }
  add_comment_prefix(text: string): string {
    return this.prefix_lines(text, '# ')
  }
}
