import type { JsonJavaScriptGenerator } from '../javascriptGenerator.ts'
import { register_convertors } from './readBlock.ts'

export function load_json_js_generator_text(generator: JsonJavaScriptGenerator): void {
  const { ORDER_ATOMIC, ORDER_MEMBER, ORDER_FUNCTION_CALL, ORDER_ADDITION } = generator
  const { ORDER_COMMA, ORDER_NONE } = generator
  register_convertors(generator, {
    text_select({ value }) {
      const [start, end] = [
        value('char_start_index', ORDER_MEMBER),
        value('char_end_index', ORDER_MEMBER),
      ]
      return [`${value('string', ORDER_MEMBER, "''")}.slice(${start} - 1, ${end})`, ORDER_ATOMIC]
    },
    text_length: ({ value }) => [`${value('VALUE', ORDER_MEMBER, "''")}.length`, ORDER_ATOMIC],
    text_contain: ({ value }) => [
      `${value('TEXT1', ORDER_MEMBER, "''")}.includes(${value('TEXT2', ORDER_MEMBER, "''")})`,
      ORDER_FUNCTION_CALL,
    ],
    text_split({ value }) {
      const text = value('TEXT_TO_SPLIT', ORDER_MEMBER, "''")
      return [`${text}.split(${value('SPLIT_TEXT', ORDER_MEMBER, "''")})`, ORDER_FUNCTION_CALL]
    },
    text_join({ value, count }) {
      const texts = count('ADD')
      switch (texts) {
        case 0:
          return ["''", ORDER_ATOMIC]
        case 1:
          return [`String(${value('ADD0', ORDER_NONE)})`, ORDER_FUNCTION_CALL]
        case 2: {
          const [first, second] = [value('ADD0', ORDER_NONE, "''"), value('ADD1', ORDER_NONE, "''")]
          return [`String(${first}) + String(${second})`, ORDER_ADDITION]
        }
        default: {
          const items = Array.from({ length: texts }, (_, index) =>
            value(`ADD${index}`, ORDER_COMMA, "''"),
          )
          return [`[${items.join(',')}].join('')`, ORDER_FUNCTION_CALL]
        }
      }
    },
  })
}
