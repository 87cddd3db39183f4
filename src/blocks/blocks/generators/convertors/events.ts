import type { JsonJavaScriptGenerator } from '../javascriptGenerator.ts'
import { register_convertors } from './readBlock.ts'

export function load_json_js_generator_events(generator: JsonJavaScriptGenerator): void {
  const { ORDER_FUNCTION_CALL } = generator
  register_convertors(generator, {
    start_on_click: ({ stack_below }) => `when_start(function() {\n${stack_below()}});\n`,
    start_on_click_2: ({ statement }) => `when_start(function() {\n${statement('DO')}});\n`,
    on_running_group_activated: ({ stack_below }) =>
      `when_switch_to_current_screen(function() {\n${stack_below()}});\n`,
    self_listen({ value, statement }) {
      const message = value('message', ORDER_FUNCTION_CALL, "''")
      return `when_get_signal(${message}, function() {\n${statement('DO')}});\n`
    },
    self_broadcast: ({ value }) => `send_signal(${value('message', ORDER_FUNCTION_CALL, "''")});\n`,
    self_broadcast_and_wait: ({ value }) =>
      `send_signal_and_wait(${value('message', ORDER_FUNCTION_CALL, "''")});\n`,
    when({ value, statement }) {
      const condition = value('condition', ORDER_FUNCTION_CALL, 'false')
      return `when (${condition}, function() {\n${statement('DO')}});\n`
    },
    terminate: () => 'terminate();\n',
  })
}
