import type { JsonJavaScriptGenerator } from '../javascriptGenerator.ts'
import { register_convertors } from './readBlock.ts'

export function load_json_js_generators_control(generator: JsonJavaScriptGenerator): void {
  const { ORDER_FUNCTION_CALL } = generator
  register_convertors(generator, {
    repeat_forever: ({ statement }) => `while(true) {\n${statement('DO')}}\n`,
    repeat_n_times({ value, statement }) {
      const times = value('times', ORDER_FUNCTION_CALL)
      return `for (let i = 0; i < ${times}; i++) {\n${statement('DO')}}\n`
    },
    repeat_forever_until: ({ value, statement }) =>
      `while(!${value('condition', ORDER_FUNCTION_CALL)}) {\n${statement('DO')}}\n`,
    break: () => 'break;\n',
    warp: ({ statement }) => `warp(function() {\n${statement('DO')}});\n`,
    wait: ({ value }) => `wait_for_sec(${value('time', ORDER_FUNCTION_CALL)});\n`,
    wait_until: ({ value }) => `wait_until(${value('condition', ORDER_FUNCTION_CALL)});\n`,
    destruct: () => 'destruct();\n',
    controls_if({ value, statement, count, has_input }) {
      const branch = (index: number) =>
        `if (${value(`IF${index}`, ORDER_FUNCTION_CALL, 'false')}) {\n${statement(`DO${index}`)}}`
      let code = branch(0)
      for (let index = 1; index < count('IF'); index++) code += ` else ${branch(index)}`
      return has_input('ELSE') ? `${code} else {\n${statement('ELSE')}}\n` : code
    },
  })
}
