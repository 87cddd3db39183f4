import { load_json_js_generators_control } from './convertors/control.ts'
import { load_json_js_generator_events } from './convertors/events.ts'
import { load_json_js_generator_logic } from './convertors/logic.ts'
import { load_json_js_generator_math } from './convertors/math.ts'
import { load_json_js_generator_sensing } from './convertors/sensing.ts'
import { load_json_js_generator_shadow } from './convertors/shadow.ts'
import { load_json_js_generator_text } from './convertors/text.ts'
import type { JsonJavaScriptGenerator } from './javascriptGenerator.ts'

/** Teaches the generator all built-in blocks that need no names from outside. */
export function load_basic_blocks_json_js_generators(generator: JsonJavaScriptGenerator): void {
  load_json_js_generators_control(generator)
  load_json_js_generator_logic(generator)
  load_json_js_generator_math(generator)
  load_json_js_generator_text(generator)
  load_json_js_generator_shadow(generator)
  load_json_js_generator_events(generator)
  load_json_js_generator_sensing(generator)
}
