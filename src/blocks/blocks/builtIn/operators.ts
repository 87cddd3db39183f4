import type { Tamber } from '../../facade.ts'

export function define_operators(tamber: Tamber): void {
  tamber.define_blocks_with_json_array([
    {
      type: 'math_modulo',
      message0: '%{TMB_MATH_MODULO_TITLE}',
      args0: [
        { type: 'input_value', name: 'DIVIDEND', check: 'Number' },
        { type: 'input_value', name: 'DIVISOR', check: 'Number' },
      ],
      output: 'Number',
      inputsInline: true,
      colour: '%{TMB_LOGIC_HUE}',
      tooltip: '%{TMB_MATH_MODULO_TOOLTIP}',
    },
    {
      type: 'logic_negate',
      message0: '%{TMB_LOGIC_NEGATE_TITLE}',
      args0: [{ type: 'input_value', name: 'BOOL', check: 'Boolean' }],
      output: 'Boolean',
      inputsInline: true,
      colour: '%{TMB_LOGIC_HUE}',
    },
  ])
}
