import type { JsonJavaScriptGenerator } from '../javascriptGenerator.ts'
import { register_convertors } from './readBlock.ts'

export function load_json_js_generator_sensing(generator: JsonJavaScriptGenerator): void {
  const { ORDER_ATOMIC } = generator
  register_convertors(generator, {
    get_time: ({ field }) => [`value_of_current_time('${field('op')}')`, ORDER_ATOMIC],
    get_timer: () => ['value_of_timer()', ORDER_ATOMIC],
    reset_timer: () => 'reset_timer();\n',
  })
}
