import type { JsonJavaScriptGenerator } from '../javascriptGenerator.ts'
import type { ValueCode } from '../jsonGenerator.ts'
import { number_or_quoted } from '../literals.ts'
import { type BlockParts, register_convertors } from './readBlock.ts'

export function load_json_js_generator_shadow(generator: JsonJavaScriptGenerator): void {
  const { ORDER_ATOMIC } = generator
  const quoted_text = ({ field }: BlockParts): ValueCode => [
    generator.quote(field('TEXT')),
    ORDER_ATOMIC,
  ]
  register_convertors(generator, {
    logic_empty: () => ['false', ORDER_ATOMIC],
    math_number: ({ field }) => [
      number_or_quoted(generator, field('NUM') || field('TEXT')),
      ORDER_ATOMIC,
    ],
    text: quoted_text,
    multiline_text: quoted_text,
    default_value: ({ field }) => [number_or_quoted(generator, field('TEXT')), ORDER_ATOMIC],
  })
}
